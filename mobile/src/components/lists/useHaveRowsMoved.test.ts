import { useQuery } from '@tanstack/react-query';
import { renderHookInApp } from '@test/render';
import { waitFor } from '@testing-library/react-native';
import { queryClient } from '@/lib/queryClient';
import { useHaveRowsMoved } from './useHaveRowsMoved';

test('rows that have just come, gone or moved count, those just loaded, renamed or ticked don’t', async () => {
  const queryKey = ['moneyOperations', 'rows'];
  const arrive = (...rows: object[]) => queryClient.setQueryData(queryKey, { items: rows });
  const [a, b] = [{ id: 'a', name: 'A' }, { id: 'b' }];
  arrive(a, b, { tickedIds: ['s1'] });
  const { result } = renderHookInApp(() => {
    useQuery({ queryKey, queryFn: () => [], staleTime: Number.POSITIVE_INFINITY });
    return useHaveRowsMoved();
  });
  arrive({ ...a, name: 'B' }, b, { tickedIds: ['s1', 's2'] });
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(result.current).toBe(false);
  for (const rows of [[b, a], [a], [{ ...a, status: 'paid' }]]) {
    arrive(...rows);
    await waitFor(() => expect(result.current).toBe(true));
    await waitFor(() => expect(result.current).toBe(false));
  }
});
