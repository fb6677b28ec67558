import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useRestAfterMove } from '@/components/lists/useRestAfterMove';
import { useProjectDocuments } from './useProjectDocuments';

test('the document that moves up takes no tap when the one above it was detached', async () => {
  let isSlow = false;
  fakeBackend(({ method }) => {
    if (method !== 'GET') {
      isSlow = true;
      return { body: {} };
    }
    return isSlow ? new Promise(() => {}) : { body: [{ id: 'a' }, { id: 'b' }] };
  });
  const { result } = renderHookInApp(() => ({
    ...useProjectDocuments('project', true),
    resting: useRestAfterMove()[1],
  }));
  await waitFor(() => expect(result.current.docItems).toHaveLength(2));
  act(() => result.current.detachDocumentM.mutate('a'));
  await waitFor(() => expect(result.current.docItems).toEqual([{ id: 'b' }]));
  expect(result.current.resting).toBeTruthy();
});

test('a document that a colleague has moved to another project stays there', async () => {
  const calls = fakeBackend(({ path }) =>
    path.startsWith('/documents/')
      ? { body: { id: path.slice(-1), projectId: path.endsWith('a') ? 'other' : 'project' } }
      : { body: [{ id: 'a' }, { id: 'b' }] },
  );
  const { result } = renderHookInApp(() => useProjectDocuments('project', true));
  await waitFor(() => expect(result.current.docItems).toHaveLength(2));
  await act(() => result.current.detachDocumentM.mutateAsync('a'));
  await act(() => result.current.detachDocumentM.mutateAsync('b'));
  expect(calls.filter(({ method }) => method === 'PATCH')).toMatchObject([
    { path: '/documents/b', body: { projectId: null } },
  ]);
});
