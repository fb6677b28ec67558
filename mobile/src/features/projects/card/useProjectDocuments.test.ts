import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useProjectDocuments } from './useProjectDocuments';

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
