import { act, renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { useAlerts } from '@/components/modals/systemAlert';
import { notifyError } from '@/toast';
import { ApiRequestError } from './apiClient';
import { handleTap } from './doubleTap';
import { ownMessage, plainTextBody } from './errorTexts';
import { type ActionOptions, useAction } from './useAction';

jest.mock('@/toast/notify');
beforeEach(() => {
  jest.clearAllMocks();
  useAlerts.setState({ alerts: [] });
});

test('each record has its own progress, and a late call belongs to the one it was rendered for', async () => {
  const ends = new Map<string, (failure?: Error) => void>();
  const run = (subject: string) =>
    new Promise<void>((resolve, reject) => {
      ends.set(subject, (failure) => (failure ? reject(failure) : resolve()));
    });
  const { result, rerender } = renderHook(
    (subject: string) => useAction(() => run(subject), { subject }),
    { initialProps: 'a' },
  );
  const { mutate: mutateA } = result.current;
  const shown = () => [result.current.isPending, result.current.error];

  rerender('b');
  act(() => mutateA());
  expect([...ends.keys()]).toEqual(['a']);
  expect(shown()).toEqual([false, null]);
  act(() => result.current.mutate());
  await act(async () => ends.get('b')?.());
  expect(shown()).toEqual([false, null]);

  rerender('a');
  expect(shown()).toEqual([true, null]);
  await act(async () => ends.get('a')?.(new Error('Нельзя')));
  expect(shown()).toEqual([false, 'Нельзя']);
  rerender('b');
  expect(shown()).toEqual([false, null]);
});

test('two rows are both sent, one row only once', async () => {
  const ends: (() => void)[] = [];
  const run = jest.fn((_id: string) => new Promise<void>((resolve) => ends.push(resolve)));
  const { result } = renderHook(() => useAction(run, { rowId: (id) => id }));
  act(() => {
    for (const id of ['a', 'a', 'b']) result.current.mutate(id);
  });
  expect(run.mock.calls).toEqual([['a'], ['b']]);
  await expect(result.current.mutateAsync('b')).rejects.toThrow();
  await act(async () => ends[0]?.());
  expect(result.current.running).toEqual(['b']);
});

test.each<[ActionOptions<void>, unknown, string[], string[]]>([
  [{}, { message: 'Нельзя' }, ['Нельзя'], []],
  [{ report: 'none' }, { message: 'Нельзя' }, [], []],
  [{ report: 'alert', errorText: ownMessage }, {}, [], ['API request failed: 400 POST /x']],
  [{ errorText: plainTextBody('Сбой', 3) }, ' Нет остатка', ['Нет'], []],
  [{ errorText: plainTextBody('Сбой') }, { message: 'Нельзя' }, ['Сбой'], []],
])('reports a failure: %j, %j', async (options, body, toasts, alerts) => {
  const fail = () => Promise.reject(new ApiRequestError(400, '/x', '/x', 'POST', body));
  const { result } = renderHook(() => useAction(fail, options));
  await act(async () => result.current.mutate());
  expect(jest.mocked(notifyError).mock.calls.flat()).toEqual(toasts);
  expect(useAlerts.getState().alerts.map(({ text }) => text)).toEqual(alerts);
  expect(result.current.error).not.toBeNull();
});

test('an action that awaits a failing one stops, and the failure is reported once', async () => {
  const post = jest.fn();
  const { result } = renderHook(() => {
    const saveM = useAction(() => Promise.reject(new Error('Нельзя')));
    return useAction(() => saveM.mutateAsync().then(post));
  });
  await act(async () => result.current.mutate());
  expect(post).not.toHaveBeenCalled();
  expect(notifyError).toHaveBeenCalledTimes(1);
});

test.each([
  ['the second half of a double tap', { after: 250, y: 505, subject: 'a' }, 1],
  ['a later tap', { after: 500, y: 500, subject: 'a' }, 2],
  ['a tap on another button', { after: 250, y: 550, subject: 'a' }, 2],
  ['a double tap that has changed the subject', { after: 250, y: 500, subject: 'b' }, 1],
])('after a quick response, %s', async (_, second, runs) => {
  const run = jest.fn(async () => {});
  const { result, rerender } = renderHook((subject: string) => useAction(run, { subject }), {
    initialProps: 'a',
  });
  const tap = (time: number, pageY: number) =>
    act(async () => {
      const clock = jest.spyOn(Date, 'now').mockReturnValue(time);
      const event = { nativeEvent: { pageX: 200, pageY } } as GestureResponderEvent;
      handleTap(event, () => result.current.mutate());
      clock.mockRestore();
    });

  await tap(1000, 500);
  expect(result.current.isPending).toBe(false);
  rerender(second.subject);
  await tap(1000 + second.after, second.y);
  expect(run).toHaveBeenCalledTimes(runs);
});
