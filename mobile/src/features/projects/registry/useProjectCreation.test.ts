import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useProjectCreation } from './useProjectCreation';

test('a chosen client is sent although the list can’t be read again', async () => {
  const calls = fakeBackend(({ method, path }) => {
    if (method === 'POST') return { body: { id: 'p' } };
    if (path === '/companies/legal-entities') return { body: [{ id: 'e', name: 'ООО «Север»' }] };
    return { status: 500 };
  });
  const { result } = renderHookInApp(() => useProjectCreation(true));
  act(() =>
    result.current.newForm.set({ name: 'Баня', legalEntityId: 'e', counterpartyId: 'elm' }),
  );
  await waitFor(() => expect(result.current.counterparties.query.isError).toBe(true));
  await act(() => result.current.createProjectM.mutateAsync());
  expect(calls.find(({ method }) => method === 'POST')?.body).toMatchObject({
    counterpartyId: 'elm',
  });
});

test('no project is created for a client that was deleted after it was chosen', async () => {
  const calls = fakeBackend(({ path }) =>
    path === '/money/counterparties/elm' ? { status: 404 } : { body: [] },
  );
  const { result } = renderHookInApp(() => useProjectCreation(true));
  act(() =>
    result.current.newForm.set({ name: 'Баня', legalEntityId: 'e', counterpartyId: 'elm' }),
  );
  await act(() => result.current.createProjectM.mutateAsync().catch(() => {}));
  expect(calls.filter(({ method }) => method === 'POST')).toEqual([]);
});
