import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import * as filePickers from '@/platform/filePickers';
import { formatActiveShipmentFiltersSummary } from './shipmentRegistryFilters';
import { IMPORT_DIALOG, useShipmentRegistry } from './useShipmentRegistry';

test('after the last row of the last page is deleted, the page before shows', async () => {
  let total = 51;
  fakeBackend(({ method, path }) => {
    if (method === 'DELETE') total = 50;
    if (!path.startsWith('/inventory/shipments?')) return { body: [] };
    const lastPage = total > 50 ? [{ id: 'last' }] : [];
    return { body: { total, items: path.includes('page=2') ? lastPage : [{ id: 'first' }] } };
  });
  const { result } = renderHookInApp(() => useShipmentRegistry(true, true));
  await waitFor(() => expect(result.current.pages).toBe(2));
  act(() => result.current.setPage(2));
  await waitFor(() => expect(result.current.shipments).toEqual([{ id: 'last' }]));
  await act(() => result.current.deleteM.mutateAsync('last'));
  await waitFor(() =>
    expect(result.current).toMatchObject({ shipments: [{ id: 'first' }], pages: 1 }),
  );
});

test.each([
  ['in place of its dialog', false, 'new'],
  ['not over what the user does after closing the dialog', true, null],
])('an imported shipment opens %s', async (_, isClosed, opened) => {
  const upload = held();
  fakeBackend(async ({ method }) => {
    if (method === 'GET') return { body: [] };
    await upload.until;
    return { body: { id: 'new' } };
  });
  jest.spyOn(filePickers, 'pickDocuments').mockResolvedValue([{ uri: 'file:///1', name: '1.pdf' }]);
  const { result } = renderHookInApp(() => useShipmentRegistry(true, true));
  act(() => result.current.detail.open(IMPORT_DIALOG));
  await act(async () => result.current.importM.mutate({ counterpartyId: 'cafe' }));
  await waitFor(() => expect(result.current.importM.isPending).toBe(true));
  if (isClosed) act(() => result.current.detail.close());
  await upload.release();
  await waitFor(() => expect(result.current.importM.isPending).toBe(false));
  expect(result.current.detail.shipmentId).toBe(opened);
});

test('the summary names the filters that are set', () => {
  expect(
    formatActiveShipmentFiltersSummary({
      q: ' ООО ',
      status: 'posted',
      shipmentType: '',
      counterpartyId: 'gone',
      dateFrom: '',
      dateTo: '2025-03-31',
      counterparties: [],
    }),
  ).toBe('поиск: ООО · контрагент · Проведена · … — 31.03.2025');
});
