import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { closeAlert, useAlerts } from '@/toast/systemAlert';
import { DealsRegistrySection } from './DealsRegistrySection';
import { useDealsRegistry } from './useDealsRegistry';

function Registry() {
  return <DealsRegistrySection m={useDealsRegistry(true)} frame={{}} />;
}

test('one question says that a signed document of the deal will be rewritten', async () => {
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') {
      return {
        body: { currentCompanyId: 'co', companies: [{ id: 'co', roleInCompany: 'owner' }] },
      };
    }
    if (path.endsWith('/documents')) {
      return {
        body: [{ id: 'link', document: { id: 'doc', title: 'Договор', status: 'signed' } }],
      };
    }
    return { body: { items: path.includes('/deals?') ? [{ id: 'd', name: 'Веранда' }] : [] } };
  });
  renderInApp(<Registry />);
  fireEvent.press(await screen.findByText('Открыть'));
  await screen.findByText('AI пересборка');
  for (const [button, request] of [
    ['Обновить документы', '/refresh'],
    ['AI пересборка', '/ai-rebuild'],
  ] as const) {
    const isSent = () => calls.some(({ path }) => path.endsWith(request));
    fireEvent.press(screen.getByText(button));
    const [question] = useAlerts.getState().alerts;
    expect(question?.text).toMatch(/^Документ подписан/);
    expect(isSent()).toBe(false);
    act(() => closeAlert(question?.id ?? 0, question?.buttons[1]));
    await waitFor(() => expect(isSent()).toBe(true));
  }
});
