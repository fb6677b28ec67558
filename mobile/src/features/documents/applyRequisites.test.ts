import { fakeBackend } from '@test/fakeBackend';
import { applyRequisites } from './applyRequisites';

test("a colleague's new title doesn't pass for the end of a job that got no response", async () => {
  jest.useFakeTimers();
  const document = { id: 'd', title: 'Договор', payload: { content: '{{Контрагент}}' } };
  fakeBackend(async ({ method }) => {
    if (method === 'GET') return { body: document };
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    throw new Error();
  });
  const onEnd = jest.fn();
  void applyRequisites('d', { counterpartyId: 'c' }).then(onEnd);
  await jest.advanceTimersByTimeAsync(5_000);
  document.title = 'Аренда';
  await jest.advanceTimersByTimeAsync(30_000);
  expect(onEnd).not.toHaveBeenCalled();

  document.payload.content = 'Зерно';
  await jest.advanceTimersByTimeAsync(10_000);
  expect(onEnd).toHaveBeenCalledWith({});
  jest.useRealTimers();
});
