import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { FiscalConnections } from './FiscalConnections';
import { useFiscalConnections } from './useFiscalConnections';

const Connections = () => <FiscalConnections s={{ ...useFiscalConnections(), canWrite: true }} />;

test('no cash register is switched on that a colleague’s new one has moved under the finger', async () => {
  const registerOf = (id: string) => ({ id, provider: 'atol', status: 'disabled' });
  let connections = [registerOf('old')];
  const calls = fakeBackend(({ path }) => ({
    body: path.includes('/fiscal/connections') ? connections : [],
  }));
  const sent = () => calls.filter(({ method }) => method !== 'GET').map(({ path }) => path);
  renderInApp(<Connections />);
  await screen.findByText('Активировать');
  connections = [registerOf('new'), ...connections];
  await act(() => refresh(['fiscal']));
  const tapsFirst = () => fireEvent.press(screen.getAllByText('Активировать')[0] as never);
  tapsFirst();
  expect(sent()).toEqual([]);
  await waitFor(() => {
    tapsFirst();
    expect(sent()).toEqual(['/fiscal/connections/new']);
  });
});
