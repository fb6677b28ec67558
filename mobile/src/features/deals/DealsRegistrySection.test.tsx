import { fakeBackend } from '@test/fakeBackend';
import { recordToasts } from '@test/recordToasts';
import { renderInApp } from '@test/render';
import {
  act,
  fireEvent,
  screen,
  waitFor,
  waitForElementToBeRemoved,
} from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { closeAlert, useAlerts } from '@/toast/systemAlert';
// Loaded ahead: compiling the lazy wizard can outlast the test's wait on a busy machine.
import '@/features/dealWizard/DealWizard';
import { DealsRegistrySection } from './DealsRegistrySection';
import { DealsWizardHost } from './DealsWizardHost';
import { useDealsRegistry } from './useDealsRegistry';

function Registry() {
  return <DealsRegistrySection m={useDealsRegistry(true)} frame={{}} />;
}

test('a deal that a refetch has dropped stays until its proposal wizard is closed', async () => {
  let deals = [{ id: 'd', name: 'Веранда' }];
  fakeBackend(({ path }) => {
    if (path === '/auth/profile') {
      return {
        body: { currentCompanyId: 'co', companies: [{ id: 'co', roleInCompany: 'owner' }] },
      };
    }
    return { body: { items: path.includes('/deals?') ? deals : [] } };
  });
  renderInApp(<Registry />);
  fireEvent.press(await screen.findByText('Открыть'));
  await act(async () => {});
  fireEvent.press(screen.getByText('Коммерческие предложения'));
  fireEvent.press(await screen.findByText('Создать'));
  fireEvent.changeText(await screen.findByDisplayValue(/по сделке «Веранда»/), 'Своё название');

  deals = [];
  await act(() => refresh(['deals']));
  await screen.findByText('Сделки не найдены.', { includeHiddenElements: true });
  screen.getByDisplayValue('Своё название');

  fireEvent.press(screen.getByLabelText('Назад'));
  const [question] = useAlerts.getState().alerts;
  act(() => closeAlert(question?.id ?? 0, question?.buttons?.[1]));
  // `expect` would print the whole tree at each attempt, which takes seconds.
  await waitForElementToBeRemoved(() => screen.queryByText('Веранда'));
});

test('a signed document is refreshed only when the user tries again', async () => {
  const toasts = recordToasts();
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') {
      return {
        body: { currentCompanyId: 'co', companies: [{ id: 'co', roleInCompany: 'owner' }] },
      };
    }
    if (path.endsWith('/documents')) return { body: [{ id: 'link', documentId: 'doc' }] };
    if (path === '/documents/doc') return { body: { title: 'Договор', status: 'signed' } };
    return { body: { items: path.includes('/deals?') ? [{ id: 'd', name: 'Веранда' }] : [] } };
  });
  renderInApp(<Registry />);
  fireEvent.press(await screen.findByText('Открыть'));
  await screen.findByText('AI пересборка');
  fireEvent.press(screen.getByText('Обновить документы'));
  await waitFor(() => expect(toasts).toEqual([expect.stringMatching(/^Уже подписано: «Договор»/)]));
  expect(calls.some(({ path }) => path.endsWith('/refresh'))).toBe(false);
  // The refusal of one doesn't count for the other.
  fireEvent.press(screen.getByText('AI пересборка'));
  const [question] = useAlerts.getState().alerts;
  act(() => closeAlert(question?.id ?? 0, question?.buttons?.[1]));
  await waitFor(() => expect(toasts).toHaveLength(2));
  expect(calls.some(({ path }) => path.endsWith('/ai-rebuild'))).toBe(false);
  fireEvent.press(screen.getByText('Обновить документы'));
  await waitFor(() => expect(toasts.at(-1)).toBe('Документы сделки обновлены'));
});

test('a refresh whose response is lost ends with the new documents', async () => {
  const toasts = recordToasts();
  let updatedAt = '2026-12-01';
  fakeBackend(async ({ path }) => {
    if (path === '/auth/profile') {
      return {
        body: { currentCompanyId: 'co', companies: [{ id: 'co', roleInCompany: 'owner' }] },
      };
    }
    if (path.endsWith('/refresh')) {
      // What fails sooner counts as not having reached the server.
      await new Promise((resolve) => setTimeout(resolve, 1_100));
      updatedAt = '2026-12-02';
      throw new Error('lost');
    }
    if (path.endsWith('/documents')) return { body: [{ id: 'link', document: { updatedAt } }] };
    return { body: { items: path.includes('/deals?') ? [{ id: 'd', name: 'Веранда' }] : [] } };
  });
  renderInApp(<Registry />);
  fireEvent.press(await screen.findByText('Открыть'));
  fireEvent.press(await screen.findByText('Обновить документы'));
  await waitFor(() => expect(toasts).toEqual(['Документы сделки обновлены']), { timeout: 5_000 });
});

test('a new deal goes to no legal entity but the one that was shown', async () => {
  let entities = [
    { id: 'a', name: 'ИП Ким' },
    { id: 'b', name: 'ООО «Юг»' },
  ];
  fakeBackend(({ path }) => {
    if (path === '/auth/profile') {
      return {
        body: { currentCompanyId: 'co', companies: [{ id: 'co', roleInCompany: 'owner' }] },
      };
    }
    return { body: path.startsWith('/companies/legal-entities') ? entities : [] };
  });
  renderInApp(<DealsWizardHost onClose={() => {}} />);
  await screen.findByLabelText('Юрлицо: ИП Ким');
  entities = entities.slice(1);
  await act(() => refresh(['legalEntities']));
  await screen.findByLabelText('Юрлицо: Больше нет в списке');
});
