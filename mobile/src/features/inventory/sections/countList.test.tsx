import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Page } from '@/components/page/Page';
import { useCount } from '../state/useCount';
import { useStock } from '../state/useStock';
import { countList } from './countList';

const READS: Record<string, unknown> = {
  '/inventory/warehouses': [{ id: 'w', code: 'ОСН', name: 'Основной' }],
  '/inventory/products': [{ id: 'bolt', sku: 'Б', name: 'Болт' }],
};

function Count() {
  const stock = useStock('');
  const count = useCount(stock);
  const countSection = { isOpen: true, open: () => {}, toggleOpen: () => {} };
  return <Page lists={[countList({ stock, count, countSection, highlightProductId: '' })]} />;
}

test('no fact is typed while the stock that it would replace is unknown', async () => {
  let status = 500;
  fakeBackend(({ path }) =>
    path.startsWith('/inventory/balances')
      ? { status, body: [] }
      : { body: READS[path.split('?')[0] ?? ''] ?? [] },
  );
  renderInApp(<Count />);
  const retry = await screen.findByText('Повторить');
  expect(screen.getByLabelText('Факт: Б')).toBeDisabled();
  status = 200;
  fireEvent.press(retry);
  await waitFor(() => expect(screen.getByLabelText('Факт: Б')).toBeEnabled());
});
