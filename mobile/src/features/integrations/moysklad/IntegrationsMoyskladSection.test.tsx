import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { integrationQueryKeys } from '../integrationQueryKeys';
import { IntegrationsMoyskladSection } from './IntegrationsMoyskladSection';
import { useMoyskladConnections } from './useMoyskladConnections';

const Connections = () => <IntegrationsMoyskladSection s={useMoyskladConnections(true)} canWrite />;

test('no connection is switched off that a colleague’s new one has moved under the finger', async () => {
  let connections = [{ id: 'old', legalEntityId: 'le', status: 'active' }];
  const calls = fakeBackend(({ path }) => ({
    body: path.includes('/moysklad-connections') ? connections : [{ id: 'le', name: 'Север' }],
  }));
  const sent = () => calls.filter(({ method }) => method === 'PATCH').map(({ path }) => path);
  renderInApp(<Connections />);
  await screen.findByText('Выкл');
  connections = [{ id: 'new', legalEntityId: 'le', status: 'active' }, ...connections];
  await act(() => refresh(integrationQueryKeys.all));
  const tapsFirst = () => fireEvent.press(screen.getAllByText('Выкл')[0] as never);
  tapsFirst();
  expect(sent()).toEqual([]);
  await waitFor(() => {
    tapsFirst();
    expect(sent()).toEqual(['/integration/moysklad-connections/new']);
  });
});
