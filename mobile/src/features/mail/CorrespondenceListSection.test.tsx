import { focusManager } from '@tanstack/react-query';
import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp, renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { CorrespondenceItem } from '@/api/companyMailApi';
import { CorrespondenceListSection } from './CorrespondenceListSection';
import { useCorrespondenceMailPoll } from './journal/useCorrespondenceMailPoll';
import { useJournalCompose } from './journal/useJournalCompose';

const email = (id: string, fields: object = {}) => ({
  id,
  direction: 'outbound',
  status: 'sent',
  subject: `Письмо ${id}`,
  isRead: true,
  createdAt: '2026-01-05T10:00:00Z',
  ...fields,
});

async function open() {
  const items = [email('1'), email('2', { isRead: false, attachments: [{ id: 'a1' }] })];
  const calls = fakeBackend(({ path }) => {
    if (path.startsWith('/outbound-emails?')) return { body: { items, total: 70 } };
    if (path === '/users/me/mail-settings') return { body: { imapHost: 'x', receiveReady: true } };
    if (path.endsWith('/download')) return { body: { url: 'files/a1' } };
    if (path.endsWith('/sync-inbound')) return { status: 502, body: { message: 'IMAP молчит' } };
    return path === '/files/a1' ? { status: 403 } : { body: {} };
  });
  renderInApp(<CorrespondenceListSection dealId="d1" initialEmailId="1" />);
  await screen.findByText('Письмо 2');
  return calls;
}

test('marks the linked e-mail and an opened unread one as read, in either direction', async () => {
  const calls = await open();
  fireEvent.press(screen.getByText('Письмо 2'));
  fireEvent.press(screen.getByText('Письмо 1'));
  const marked = () => calls.filter(({ path }) => path.endsWith('/read')).map(({ body }) => body);
  await waitFor(() => expect(marked()).toEqual([{ ids: ['1'] }, { ids: ['2'] }]));
});

test('fetches more rows, and starts again with one page under another filter', async () => {
  const calls = await open();
  const requested = (query: string) =>
    waitFor(() => expect(calls.map(({ path }) => path)).toContain(`/outbound-emails?${query}`));
  fireEvent.press(await screen.findByText('Показать ещё (68)'));
  await requested('dealId=d1&limit=60');
  fireEvent.press(screen.getByText('Входящие'));
  await requested('dealId=d1&direction=inbound&limit=30');
  expect(calls.some(({ path }) => path.includes('inbound&limit=60'))).toBe(false);
});

test('reports a failed fetch and a failed download, which carries no token', async () => {
  const toasts = recordToasts();
  const calls = await open();
  fireEvent.press(screen.getByText('Получить'));
  await waitFor(() => expect(toasts).toContain('IMAP молчит'));
  fireEvent.press(screen.getByLabelText('Скачать вложение'));
  await waitFor(() => expect(toasts).toContain('Не удалось скачать вложение (403)'));
  expect(calls.find(({ path }) => path === '/files/a1')?.headers).toEqual({});
});

test('an e-mail begun while its client loads is not addressed to whom the last one went', async () => {
  const { until, release } = held();
  fakeBackend(() => until.then(() => ({ body: { contactInfo: { email: 'client@x.ru' } } })));
  const emails = [email('1', { toEmail: 'supplier@x.ru' })] as CorrespondenceItem[];
  const { result } = renderHookInApp(() =>
    useJournalCompose('p', { projectId: 'p', counterpartyId: 'c' }, emails),
  );
  act(() => result.current.openNew());
  expect(result.current.context?.defaultTo).toBeUndefined();
  await release();
  await waitFor(() => expect(result.current.context?.defaultTo).toBe('client@x.ru'));
});

test('the background sync rests during a manual one and while the app is in the background', async () => {
  jest.useFakeTimers();
  const calls = fakeBackend(() => ({ body: {} }));
  let syncPending = false;
  const { rerender, unmount } = renderHookInApp(() =>
    useCorrespondenceMailPoll({
      enabled: true,
      canFetchInbound: true,
      imapPollIntervalSec: 10,
      syncPending,
      onAfterSync: async () => {},
    }),
  );
  const syncsAfter = async (seconds: number) => {
    await act(() => jest.advanceTimersByTimeAsync(seconds * 1000));
    return calls.length;
  };
  expect([await syncsAfter(29), await syncsAfter(1)]).toEqual([0, 1]);
  syncPending = true;
  rerender(undefined);
  expect(await syncsAfter(30)).toBe(1);
  syncPending = false;
  act(() => focusManager.setFocused(false));
  expect(await syncsAfter(60)).toBe(1);
  act(() => focusManager.setFocused(true));
  expect(await syncsAfter(30)).toBe(2);
  unmount();
  jest.useRealTimers();
});
