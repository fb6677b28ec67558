import { useQuery } from '@tanstack/react-query';
import { renderHookInApp } from '@test/render';
import { act } from '@testing-library/react-native';
import { queryClient } from '@/lib/queryClient';
import { useRecordForm } from './useRecordForm';

const named = (...ids: string[]) => ids.map((id) => ({ id, name: id.toUpperCase() }));
const tenOthers = named(...Array.from('klmnopqrst'));

/** A form beside a list of projects, and what is sent after the list has changed. */
function open(rows: object[], otherRows: object[] = []) {
  const arrive = (key: string, data: unknown) => queryClient.setQueryData(['projects', key], data);
  arrive('gone', { items: rows });
  arrive('others', { items: otherRows });
  const { result } = renderHookInApp(() => {
    const never = { queryFn: () => [], staleTime: Number.POSITIVE_INFINITY };
    useQuery({ queryKey: ['projects', 'gone'], ...never });
    useQuery({ queryKey: ['projects', 'others'], ...never });
    return useRecordForm({
      empty: { projectId: '', projectIds: ['old'], party: { id: '', name: '' } },
    });
  });
  return {
    form: () => result.current,
    leave: (left: object[]) => act(async () => arrive('gone', { items: left })),
    send: () => act(() => result.current.submit(async (values) => values)),
  };
}

test.each([{ projectId: 'a' }, { party: { id: 'a', name: '' } }])(
  'a choice that has been deleted since is refused: %j',
  async (choice) => {
    const { form, leave, send } = open(named('a', 'b'));
    act(() => form().set(choice));
    await leave(named('b'));
    await expect(send()).rejects.toThrow('«A» больше нет в списке. Выберите другое.');
    act(() => form().set({ projectId: 'b', party: { id: '', name: '' } }));
    await expect(send()).resolves.toMatchObject({ projectId: 'b' });
  },
);

test('a choice is refused when another record has taken its place on a full page', async () => {
  const { form, leave, send } = open([...named('a'), ...tenOthers.slice(1)]);
  act(() => form().set({ projectId: 'a' }));
  await leave(tenOthers);
  await expect(send()).rejects.toThrow('«A»');
});

test('it leaves a list of choices, where the stored ones stay', async () => {
  const { form, leave, send } = open(named('a', 'b', 'old'));
  act(() => form().set({ projectIds: ['old', 'a'] }));
  await leave(named('b'));
  act(() => form().set({ projectIds: ['old', 'a', 'b'] }));
  await expect(send()).resolves.toMatchObject({ projectIds: ['old', 'b'] });
});

test.each([
  ['it is still in another list', named('a'), [], named('a')],
  [
    'new records have pushed it to the next page',
    [...tenOthers.slice(1), ...named('a')],
    tenOthers,
  ],
  ['it is back', named('a'), [], [], named('a')],
])('a choice is sent when %s', async (_, before, after, others = [], later = after) => {
  const { form, leave, send } = open(before, others);
  act(() => form().set({ projectId: 'a' }));
  await leave(after);
  await leave(later);
  await expect(send()).resolves.toMatchObject({ projectId: 'a' });
});

test('an archived project can be chosen by a link to it', async () => {
  const { form, leave, send } = open(named('a'));
  await leave([]);
  act(() => form().set({ projectId: 'a' }));
  await expect(send()).resolves.toMatchObject({ projectId: 'a' });
});
