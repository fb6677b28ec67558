import { fakeBackend } from '@test/fakeBackend';
import { recordToasts } from '@test/recordToasts';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { inventoryKeys } from '../inventoryKeys';
import { useReceipt } from '../state/useReceipt';
import { useStock } from '../state/useStock';
import { ReceiptForm } from './ReceiptForm';

function Receipt() {
  const stock = useStock('');
  return <ReceiptForm stock={stock} receipt={useReceipt(stock, true)} />;
}

test('after its warehouse was deleted, the product field asks for another one', async () => {
  const toasts = recordToasts();
  let warehouses = ['A', 'B'].map((code) => ({ id: code, code, name: code }));
  fakeBackend(({ path }) => ({
    body: path.startsWith('/inventory/warehouses') ? warehouses : [],
  }));
  renderInApp(<Receipt />);
  await screen.findByRole('button', { name: 'Склад: A — A' });
  warehouses = warehouses.slice(1);
  await act(() => refresh(inventoryKeys.warehouses));
  await screen.findByRole('button', { name: 'Склад: не выбрано' });
  fireEvent.press(screen.getByRole('button', { name: 'Товар: не выбрано' }));
  expect(toasts).toEqual(['Сначала выберите склад']);
});
