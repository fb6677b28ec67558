import { useQuery } from '@tanstack/react-query';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { queryClient } from './queryClient';

/** Like a screen whose failure line is in a hidden card, it reads nothing but the data. */
function useScreenState(queryFn: () => Promise<string[]>) {
  const ordersQ = useQuery({ queryKey: ['tasks'], queryFn, retry: false });
  return { orders: ordersQ.data, ordersQ };
}

test('a failure reaches a card that is opened later, and the next mount tries again', async () => {
  const queryFn = jest
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(['заказ']);
  const first = renderHookInApp(() => useScreenState(queryFn));
  await waitFor(() => expect(queryClient.getQueryState(['tasks'])?.status).toBe('error'));
  await act(() => new Promise((resolve) => setTimeout(resolve)));
  expect(first.result.current.ordersQ.isError).toBe(true);

  first.unmount();
  const second = renderHookInApp(() => useScreenState(queryFn));
  await waitFor(() => expect(second.result.current.orders).toEqual(['заказ']));
});
