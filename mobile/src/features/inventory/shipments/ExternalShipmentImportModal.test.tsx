import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import { useGoneRecords } from '@/data/goneRecords';
import { ExternalShipmentImportModal } from './ExternalShipmentImportModal';

test.each([
  ['has left only the list of a legal entity', [{ id: 'c', name: 'Зерно' }], true],
  ['was deleted', [], false],
])('a document for a client that %s', async (_, items, isEnabled) => {
  useGoneRecords.setState({ c: 'Зерно' });
  renderInApp(
    <ExternalShipmentImportModal
      visible
      onClose={() => {}}
      counterpartyId="c"
      counterparties={{ items, query: { data: items, isError: false } } as never}
      onCounterpartyChange={() => {}}
      onImport={() => {}}
      isPending={false}
    />,
  );
  const choose = await screen.findByRole('button', { name: 'Выбрать файл' });
  if (isEnabled) expect(choose).toBeEnabled();
  else expect(choose).toBeDisabled();
});
