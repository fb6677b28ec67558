import { File } from 'expo-file-system';
import * as Sharing from 'expo-sharing';
import { subscribeAppToast } from '@/toast/appToast';
import { saveAndShareArrayBuffer, saveUtf8TextAndShare } from './fileShare';

const shareAsync = jest.mocked(Sharing.shareAsync);
const lastShared = () => new File(shareAsync.mock.lastCall?.[0] ?? '');

test('a text is shared as it is, under a safe name and with its type', async () => {
  await saveUtf8TextAndShare('\uFEFFИмя;Часы', 'Табель: май.csv', 'Табель');
  expect(lastShared().name).toBe('Табель_ май.csv');
  expect(await lastShared().bytes()).toEqual(new TextEncoder().encode('\uFEFFИмя;Часы'));
  expect(shareAsync.mock.lastCall?.[1]).toEqual({ dialogTitle: 'Табель', mimeType: 'text/csv' });
});

test('parallel downloads of one name each share their own bytes, one sheet at a time', async () => {
  const shared: number[][] = [];
  let isSheetOpen = false;
  const sheet = async (location: string) => {
    if (isSheetOpen) throw new Error('Another share request is being processed');
    isSheetOpen = true;
    shared.push([...(await new File(location).bytes())]);
    isSheetOpen = false;
  };
  shareAsync.mockImplementationOnce(sheet).mockImplementationOnce(sheet);
  await Promise.all([
    saveAndShareArrayBuffer(new Uint8Array([1, 2, 3]).buffer, 'a?.bin'),
    saveAndShareArrayBuffer(new Uint8Array([4]).buffer, 'a*.bin'),
  ]);
  expect(shared).toEqual([[1, 2, 3], [4]]);
});

test('a device that cannot share says so', async () => {
  jest.mocked(Sharing.isAvailableAsync).mockResolvedValueOnce(false);
  shareAsync.mockClear();
  const toast = jest.fn();
  const unsubscribe = subscribeAppToast(toast);
  await saveAndShareArrayBuffer(new ArrayBuffer(1), 'a.bin');
  unsubscribe();
  expect(toast).toHaveBeenCalledWith(
    'Отправка файла не поддерживается на этом устройстве.',
    'error',
  );
  expect(shareAsync).not.toHaveBeenCalled();
});
