import { act, renderHook } from '@testing-library/react-native';
import { useRecordForm } from '@/data/useRecordForm';
import { writeInTurn } from '@/data/writes';
import { NoResponseError } from '@/lib/http';
import { resetSessionStores } from '@/session/sessionStore';
import { useAlerts } from '@/toast/systemAlert';
import { leaveSession } from './leaveSession';

afterEach(resetSessionStores);

test('a session that would take an unfinished save along is left only on request', async () => {
  const leave = jest.fn();
  let finish = () => {};
  const save = writeInTurn(['task', '1'], () => new Promise<void>((done) => (finish = done)));
  leaveSession('Выйти', leave);
  expect(leave).not.toHaveBeenCalled();
  expect(useAlerts.getState().alerts[0]?.buttons[1]).toMatchObject({ onPress: leave });

  finish();
  await save;
  leaveSession('Выйти', leave);
  expect(leave).toHaveBeenCalledTimes(1);
});

test('a download doesn’t hold up a sign-out', () => {
  const leave = jest.fn();
  void writeInTurn(['download', 'file', '1'], () => new Promise(() => {}));
  leaveSession('Выйти', leave);
  expect(leave).toHaveBeenCalledTimes(1);
});

test('a text that waits for its next opening is asked about until it has been discarded', async () => {
  const leave = jest.fn();
  const open = () => renderHook(() => useRecordForm({ record: ['task'], empty: { title: '' } }));
  const { result, unmount } = open();
  act(() => result.current.set({ title: 'Смета' }));
  const lost = () => Promise.reject(new NoResponseError('POST'));
  await act(() => result.current.submit(lost).catch(() => {}));
  unmount();
  leaveSession('Выйти', leave);
  expect(useAlerts.getState().alerts[0]?.buttons[1]).toMatchObject({ onPress: leave });
  expect(leave).not.toHaveBeenCalled();

  const next = open();
  act(() => next.result.current.set({ title: '' }));
  leaveSession('Выйти', leave);
  expect(leave).toHaveBeenCalledTimes(1);
});
