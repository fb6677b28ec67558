import { act, renderHook } from '@testing-library/react-native';
import { ApiRequestError } from '@/lib/apiClient';
import { NoResponseError } from '@/lib/http';
import { resetSessionStores } from '@/session/sessionStore';
import { useAlerts } from '@/toast/systemAlert';
import { createOnce } from './createOnce';
import { useAction } from './useAction';
import { useRecordForm } from './useRecordForm';

afterEach(resetSessionStores);

const refusal = (status: number, body: unknown) =>
  new ApiRequestError(status, '/projects', 'https://x.ru/projects', 'POST', body);

test.each([
  ['asks after a creation without a response', new NoResponseError('POST'), 0],
  ['asks when a gateway has given up waiting', refusal(504, '<html>'), 0],
  ['repeats at once what the server itself has refused', refusal(502, { message: 'Сбой' }), 1],
])('%s', async (_, failure, created) => {
  const { result } = renderHook(() => useRecordForm({ record: ['project'], empty: { name: '' } }));
  await act(() => result.current.submit(() => Promise.reject(failure)).catch(() => {}));
  const create = jest.fn();
  createOnce(result.current, create);
  expect(create).toHaveBeenCalledTimes(created);
  expect(useAlerts.getState().alerts).toHaveLength(1 - created);
});

test('asks about a text that is discarded and typed again too', async () => {
  const { result } = renderHook(() => useRecordForm({ record: ['project'], empty: { name: '' } }));
  const lost = () => Promise.reject(new NoResponseError('POST'));
  await act(() => result.current.submit(lost).catch(() => {}));
  act(() => result.current.reset());
  const create = jest.fn();
  createOnce(result.current, create);
  expect(create).not.toHaveBeenCalled();
});

test('still asks when the second try was refused, perhaps because the first one had worked', async () => {
  const { result } = renderHook(() => useRecordForm({ record: ['project'], empty: { name: '' } }));
  for (const failure of [new NoResponseError('POST'), refusal(400, { message: 'Уже есть' })]) {
    await act(() => result.current.submit(() => Promise.reject(failure)).catch(() => {}));
  }
  const create = jest.fn();
  createOnce(result.current, create);
  expect(create).not.toHaveBeenCalled();
});

test('a kept form still asks, however often the user has looked at something else', async () => {
  const { result, rerender } = renderHook(
    ({ id }: { id: string }) =>
      useRecordForm({ record: ['contact', id, 'reply'], keptAs: 'reply', empty: { text: '' } }),
    { initialProps: { id: 'a' } },
  );
  const lost = () => Promise.reject(new NoResponseError('POST'));
  await act(() => result.current.submit(lost).catch(() => {}));
  for (const id of ['b', 'a', 'b', 'a']) rerender({ id });
  const create = jest.fn();
  createOnce(result.current, create);
  expect(create).not.toHaveBeenCalled();
});

test('an action that got no response asks in the next opening too, until it has worked', async () => {
  let isLost = true;
  const open = () =>
    renderHook(() =>
      useAction(
        async () => {
          if (isLost) throw new NoResponseError('POST');
        },
        { record: ['document', 'd', 'copy'] },
      ),
    );
  const first = open();
  await act(() => first.result.current.mutateAsync().catch(() => {}));
  first.unmount();
  const { result } = open();
  expect(result.current.isUnanswered()).toBe(true);
  isLost = false;
  await act(() => result.current.mutateAsync());
  expect(result.current.isUnanswered()).toBe(false);
});

test('a row that got no response asks again, and the other rows do not', async () => {
  const { result } = renderHook(() =>
    useAction(() => Promise.reject(new NoResponseError('POST')), {
      record: (id: string) => ['document', id, 'copy'],
    }),
  );
  await act(() => result.current.mutateAsync('a').catch(() => {}));
  expect(['a', 'b'].map(result.current.isUnanswered)).toEqual([true, false]);
});

test('asks in every later opening too, also when the text has to be typed again', async () => {
  const open = () =>
    renderHook(() => useRecordForm({ record: ['payrollEntry'], empty: { comment: '' } }));
  const first = open();
  act(() => first.result.current.set({ comment: 'Аванс' }));
  const lost = () => Promise.reject(new NoResponseError('POST'));
  await act(() => first.result.current.submit(lost).catch(() => {}));
  first.unmount();
  const seen = [1, 2, 3].map(() => {
    const { result, unmount } = open();
    const now = [result.current.getValues().comment, result.current.isUnanswered()];
    unmount();
    return now;
  });
  expect(seen).toEqual([
    ['Аванс', true],
    ['', true],
    ['', true],
  ]);

  const last = open();
  await act(() => last.result.current.submit(async () => {}));
  last.unmount();
  expect(open().result.current.isUnanswered()).toBe(false);
});
