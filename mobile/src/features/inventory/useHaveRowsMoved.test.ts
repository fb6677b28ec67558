import { renderHookInApp } from '@test/render';
import { waitFor } from '@testing-library/react-native';
import { useHaveRowsMoved } from './useHaveRowsMoved';

test('rows that have just moved are not deleted for a moment, those just loaded are', async () => {
  let ids: string[] = [];
  const { result, rerender } = renderHookInApp(() => useHaveRowsMoved(ids.map((id) => ({ id }))));
  const becomes = (next: string[]) => {
    ids = next;
    rerender({});
    return result.current;
  };
  expect(becomes(['a', 'b', 'c'])).toBe(false);
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(becomes(['b', 'c'])).toBe(true);
  await waitFor(() => expect(result.current).toBe(false));
});
