import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useProposalTemplateSettings } from './useProposalTemplateSettings';

test('a save keeps a colleague’s change, and shows although the refetch fails', async () => {
  const server = { template: { headerText: 'Прежняя', footerText: '' }, isDown: false };
  const calls = fakeBackend(({ method }) => {
    if (method === 'PATCH') server.isDown = true;
    else if (server.isDown) return { status: 500 };
    return { body: method === 'GET' ? server.template : undefined };
  });
  const { result, unmount } = renderHookInApp(useProposalTemplateSettings);
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  server.template = { headerText: 'Прежняя', footerText: 'Реквизиты' };
  act(() => result.current.form.set({ headerText: 'Север' }));
  await act(() => result.current.saveM.mutateAsync());
  const saved = { headerText: 'Север', footerText: 'Реквизиты' };
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toMatchObject(saved);
  unmount();

  const reopened = renderHookInApp(useProposalTemplateSettings).result;
  expect(reopened.current.form.getValues()).toMatchObject(saved);
});
