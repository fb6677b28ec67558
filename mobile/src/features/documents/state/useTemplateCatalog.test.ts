import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useTemplateCatalog } from './useTemplateCatalog';

test('the open template is not requested again after its deletion', async () => {
  const calls = fakeBackend(() => ({ body: { id: 't', name: 'Договор', type: 'contract' } }));
  const { result } = renderHookInApp(useTemplateCatalog);
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  await act(() => result.current.deleteTemplateCatalogM.mutateAsync('t'));
  expect(result.current.templateEditingId).toBeNull();
  expect(calls.map(({ method }) => method)).toEqual(['GET', 'DELETE']);
});
