import { writeInTurn } from '@/data/writes';
import { useAlerts } from '@/toast/systemAlert';
import { leaveSession } from './leaveSession';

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
