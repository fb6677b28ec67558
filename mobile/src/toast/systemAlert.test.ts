import { askToDelete, closeAlert, useAlerts } from './systemAlert';

test('a double tap opens one confirmation, and a double tap on its button confirms once', () => {
  jest.useFakeTimers();
  const onDelete = jest.fn();
  askToDelete('Удалить задачу?', 'Это действие необратимо.', onDelete);
  askToDelete('Удалить задачу?', 'Это действие необратимо.', onDelete);
  for (const { id, buttons } of useAlerts.getState().alerts) {
    closeAlert(id, buttons[1]);
    closeAlert(id, buttons[1]);
  }
  jest.runOnlyPendingTimers();
  jest.useRealTimers();
  expect(onDelete).toHaveBeenCalledTimes(1);
});
