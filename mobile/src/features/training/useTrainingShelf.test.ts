import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { trainingKeys } from './trainingKeys';
import { useTrainingShelf } from './useTrainingShelf';

it('keeps the section and the material on screen when a refetch brings another order', async () => {
  const [first, second] = [{ id: 'first' }, { id: 'second' }];
  let order = [first, second];
  fakeBackend(() => ({ body: order }));
  const { result } = renderHookInApp(() => useTrainingShelf(false, true));
  const shown = () => [result.current.sectionId, result.current.material?.id];
  await waitFor(() => expect(shown()).toEqual(['first', 'first']));

  order = [second, first];
  await act(() => refresh(trainingKeys.all));
  await waitFor(() => expect(result.current.materials.items[0]).toEqual(second));
  expect(shown()).toEqual(['first', 'first']);

  order = [second];
  await act(() => refresh(trainingKeys.all));
  await waitFor(() => expect(shown()).toEqual(['second', 'second']));
});
