import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useProposalTemplateSettings } from './useProposalTemplateSettings';

test('a form reopened after a failed refetch shows the saved template', async () => {
  fakeBackend(() => ({ body: { headerText: 'Прежняя' } }));
  const { result, unmount } = renderHookInApp(useProposalTemplateSettings);
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  fakeBackend(({ method }) => (method === 'GET' ? { status: 500 } : {}));
  act(() => result.current.form.set({ headerText: 'Север' }));
  await act(() => result.current.saveM.mutateAsync());
  unmount();

  const reopened = renderHookInApp(useProposalTemplateSettings).result;
  expect(reopened.current.form.getValues().headerText).toBe('Север');
});
