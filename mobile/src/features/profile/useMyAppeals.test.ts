import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { listMyAppeals } from '@/api/peopleMeApi';
import { useList } from '@/data/useList';
import { profileKeys } from './profileKeys';
import { useMyAppeals } from './useMyAppeals';

it('adds a comment to what somebody else has decided meanwhile, and reopens with both', async () => {
  let status = 'under_review_until';
  let isSaved = false;
  const calls = fakeBackend(({ method }) => {
    if (method === 'PATCH') isSaved = true;
    else if (isSaved) return { status: 500 };
    return { body: { items: [{ id: 'a', status }] } };
  });
  const { result } = renderHookInApp(() => ({
    ...useMyAppeals(),
    ...useList({ queryKey: profileKeys.appeals, queryFn: listMyAppeals }),
  }));
  const openAppeal = () => act(() => result.current.items.forEach(result.current.answer));
  await waitFor(() => expect(result.current.items).toHaveLength(1));
  openAppeal();
  status = 'approved';
  act(() => result.current.statusForm.set({ resultComment: 'Купим' }));
  await act(() => result.current.updateAppealM.mutateAsync());
  const answer = { status: 'approved', resultComment: 'Купим' };
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toEqual(answer);
  await waitFor(() => expect(result.current.items[0]).toMatchObject(answer));
  openAppeal();
  expect(result.current.statusForm.getValues()).toEqual(answer);
});
