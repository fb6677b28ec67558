import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { listMyAppeals } from '@/api/peopleMeApi';
import { useList } from '@/data/useList';
import { profileKeys } from './profileKeys';
import { useMyAppeals } from './useMyAppeals';

it('reopens an appeal with its saved answer when the list cannot be refetched', async () => {
  fakeBackend(() => ({ body: { items: [{ id: 'a', status: 'under_review_until' }] } }));
  const { result } = renderHookInApp(() => ({
    ...useMyAppeals(),
    ...useList({ queryKey: profileKeys.appeals, queryFn: listMyAppeals }),
  }));
  const openAppeal = () => act(() => result.current.setAnswered(result.current.items[0] ?? null));
  await waitFor(() => expect(result.current.items).toHaveLength(1));
  fakeBackend(({ method }) => (method === 'GET' ? { status: 500 } : {}));
  const answer = { status: 'in_progress', resultComment: 'Купим' } as const;
  openAppeal();
  act(() => result.current.statusForm.set(answer));
  await act(() => result.current.updateAppealM.mutateAsync());
  openAppeal();
  expect(result.current.statusForm.getValues()).toEqual(answer);
});
