import { useQuery } from '@tanstack/react-query';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import type { View } from 'react-native';
import { queryClient } from '@/lib/queryClient';
import { useRestAfterMove } from './useRestAfterMove';

const queryKey = ['moneyOperations', 'rows'];
const arrive = (...rows: object[]) =>
  act(() => void queryClient.setQueryData(queryKey, { items: rows }));
const [a, b] = [{ id: 'a', name: 'A' }, { id: 'b' }];

/** A row of a list, of which the backend has sent `a` and `b`. */
function openRow() {
  arrive(a, b, { tickedIds: ['s1'] });
  const { result } = renderHookInApp(() => {
    useQuery({ queryKey, queryFn: () => [], staleTime: Number.POSITIVE_INFINITY });
    return useRestAfterMove();
  });
  return { view: result.current[0], rests: () => Boolean(result.current[1]) };
}

const pause = (ms: number) => act(() => new Promise((resolve) => setTimeout(resolve, ms)));

test('rows that have just come, gone or moved count, those just loaded, renamed or ticked don’t', async () => {
  const { rests } = openRow();
  arrive({ ...a, name: 'B' }, b, { tickedIds: ['s1', 's2'] });
  expect(rests()).toBe(false);
  for (const rows of [[b, a], [a], [{ ...a, status: 'paid' }]]) {
    arrive(...rows);
    expect(rests()).toBe(true);
    await waitFor(() => expect(rests()).toBe(false));
  }
});

test('a row that lies where it lay and says the same takes the next tap', async () => {
  const { view, rests } = openRow();
  const shows = (top: number, textContent: string) => {
    view.current = { getBoundingClientRect: () => ({ top }), textContent } as unknown as View;
  };
  shows(100, 'В архив');
  arrive(b, a);
  await pause(100);
  expect(rests()).toBe(false);
  await pause(300);
  for (const [top, text] of [
    [160, 'В архив'],
    [160, 'Восстановить'],
  ] as const) {
    arrive({ id: text });
    shows(top, text);
    await pause(100);
    expect(rests()).toBe(true);
    await pause(300);
  }
});
