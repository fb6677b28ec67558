import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { inventoryKeys } from '../inventoryKeys';
import { useStock } from '../state/useStock';
import { useWarehouseActions } from '../state/useWarehouseActions';
import { WarehousesSection } from './WarehousesSection';

function Warehouses() {
  const stock = useStock('');
  const actions = useWarehouseActions(stock.warehouses);
  return <WarehousesSection stock={stock} actions={actions} canWrite initialOpen />;
}

test('no warehouse becomes the default that a deletion has moved under the finger', async () => {
  let warehouses = ['A', 'B', 'C'].map((code) => ({ id: code, code, name: code }));
  const calls = fakeBackend(({ path }) => ({
    body: path.startsWith('/inventory/warehouses') ? warehouses : [],
  }));
  const sent = () => calls.filter(({ method }) => method === 'PATCH').map(({ path }) => path);
  renderInApp(<Warehouses />);
  await screen.findByText('C');
  warehouses = warehouses.slice(1);
  await act(() => refresh(inventoryKeys.warehouses));
  const tapsFirst = () => fireEvent.press(screen.getAllByText('По умолчанию')[0] as never);
  tapsFirst();
  expect(sent()).toEqual([]);
  await waitFor(() => {
    tapsFirst();
    expect(sent()).toEqual(['/inventory/warehouses/B']);
  });
});
