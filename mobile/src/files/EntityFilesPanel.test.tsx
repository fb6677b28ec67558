import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import * as DocumentPicker from 'expo-document-picker';
import { subscribeAppToast } from '@/toast/appToast';
import { EntityFilesPanel } from './EntityFilesPanel';
import { type EntityFile, fmtSize } from './entityFiles';

const scan: EntityFile = {
  id: 'f1',
  name: 'Скан.pdf',
  sizeBytes: 1536,
  createdAt: '2026-05-14T10:00:00Z',
  aiStatus: 'ready',
};
const LIST = '/entity-files?entityType=lead&entityId=42';

const pick = (...names: string[]) =>
  jest.mocked(DocumentPicker.getDocumentAsync).mockResolvedValueOnce({
    canceled: false,
    assets: names.map((name) => ({ name, uri: `file:///${name}`, lastModified: 0 })),
  });

const toast = jest.fn();
let unsubscribe: () => void;
beforeEach(() => {
  toast.mockClear();
  unsubscribe = subscribeAppToast(toast);
});
afterEach(() => unsubscribe());

const show = (canWrite = true) =>
  renderInApp(<EntityFilesPanel entityType="lead" entityId="42" canWrite={canWrite} />);

test.each([
  [1023, '1023 Б'],
  [1536, '2 КБ'],
  [1_572_864, '1.5 МБ'],
])('%d bytes are %s', (bytes, text) => expect(fmtSize(bytes)).toBe(text));

test('without the right to write files can only be opened', async () => {
  const calls = fakeBackend(({ path }) => {
    if (path === LIST) return { body: [scan] };
    return path === '/entity-files/f1/download'
      ? { body: { url: 'https://files.example/1' } }
      : { body: 'text', headers: { 'content-type': 'text/plain' } };
  });
  show(false);
  expect(await screen.findByText('2 КБ · 14.05.2026')).toBeVisible();
  expect(screen.queryByText('+ Прикрепить')).toBeNull();
  expect(screen.queryByText('Удалить')).toBeNull();
  fireEvent.press(screen.getByText('Скан.pdf'));
  await waitFor(() => expect(calls.at(-1)?.path).toBe('https://files.example/1'));
  await screen.findByText('Поделиться');
});

test('a failed upload keeps the rest back, and the list shows what has arrived', async () => {
  const files: EntityFile[] = [];
  const calls = fakeBackend(({ method, path }) => {
    if (method === 'GET') return { body: files };
    expect(path).toBe(LIST.replace('?', '/upload?'));
    if (files.length > 0) return { status: 400, body: { message: 'Файл повреждён' } };
    files.push(scan);
    return {};
  });
  pick('1.pdf', '2.pdf', '3.pdf');
  show();
  fireEvent.press(await screen.findByText('+ Прикрепить'));
  expect(await screen.findByText('Скан.pdf')).toBeVisible();
  expect(calls.filter(({ method }) => method === 'POST')).toHaveLength(2);
  expect(toast.mock.calls).toEqual([['Файл повреждён\nНе прикреплены: 2.pdf, 3.pdf', 'error']]);
});

test('the list is polled while the AI reads a file', async () => {
  jest.useFakeTimers();
  let aiStatus: EntityFile['aiStatus'] = 'pending';
  const calls = fakeBackend(() => ({ body: [{ ...scan, aiStatus }] }));
  show();
  expect(await screen.findByText('ИИ читает…')).toBeVisible();
  aiStatus = 'ready';
  await act(() => jest.advanceTimersByTimeAsync(8000));
  expect(await screen.findByText('ИИ прочитал')).toBeVisible();
  await act(() => jest.advanceTimersByTimeAsync(30_000));
  expect(calls).toHaveLength(2);
  jest.useRealTimers();
});

test('a file is deleted after the question', async () => {
  let files = [scan];
  fakeBackend(({ method }) => {
    if (method === 'DELETE') files = [];
    return { body: files };
  });
  show();
  fireEvent.press(await screen.findByText('Удалить'));
  expect(await screen.findByText('Удалить файл?')).toBeVisible();
  const [, confirm] = screen.getAllByText('Удалить');
  fireEvent.press(confirm ?? screen.root);
  expect(await screen.findByText('Файлов пока нет.')).toBeVisible();
});
