import { act, renderHook } from '@testing-library/react-native';
import { useAction } from './useAction';

test('each record has a progress of its own, and a late call belongs to the one it was drawn for', async () => {
  const ends = new Map<string, (failure?: Error) => void>();
  const run = (subject: string) =>
    new Promise<void>((resolve, reject) => {
      ends.set(subject, (failure) => (failure ? reject(failure) : resolve()));
    });
  const { result, rerender } = renderHook(
    (subject: string) => useAction(() => run(subject), subject),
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
