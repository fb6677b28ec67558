import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refreshShipments } from './shipmentActions';
import { useShipmentDetail } from './useShipmentDetail';

async function open(shipmentType: string, line: object) {
  const server = { refuses: '', lineIds: ['l'] };
  const calls = fakeBackend(({ method, path }) => {
    if (method === server.refuses) return { status: 400, body: 'Нет' };
    if (method !== 'GET' || !path.includes('/shipments/')) return { body: [] };
    const lines = server.lineIds.map((id) => ({ id, quantity: '2', ...line }));
    return {
      body: {
        id: 's',
        status: 'draft',
        shipmentType,
        documentDate: '2026-03-01T00:00:00Z',
        vatRate: 20,
        warehouseId: 'w',
        lines,
      },
    };
  });
  const onClose = jest.fn();
  const { result, unmount } = renderHookInApp(() => useShipmentDetail('s', true, onClose));
  await waitFor(() => expect(result.current.isEditable).toBe(true));
  const writes = () => calls.filter(({ method }) => method !== 'GET');
  return { result, unmount, server, onClose, writes };
}

test('posting saves the edits first, and does not post when that save is refused', async () => {
  const { result, server, onClose, writes } = await open('internal', { productId: 'p' });
  act(() => result.current.form.set({ 'quantity:0': '1,5' }));
  server.refuses = 'PATCH';
  await act(() => expect(result.current.postM.mutateAsync()).rejects.toThrow());
  expect(onClose).not.toHaveBeenCalled();

  server.refuses = '';
  await act(() => result.current.postM.mutateAsync());
  expect(writes().map(({ method }) => method)).toEqual(['PATCH', 'PATCH', 'POST']);
  expect(writes()[1]?.body).toEqual({
    documentDate: '2026-03-01',
    note: null,
    vatRate: 20,
    lines: [{ productId: 'p', warehouseId: 'w', quantity: '1,5', unitPrice: '' }],
  });
  expect(onClose).toHaveBeenCalled();
});

test('a save after a mapping keeps the mapped product, even if the refetch has failed', async () => {
  const { result, server, writes } = await open('external', { nameSnapshot: 'Грунт' });
  act(() => result.current.mapping.choose(0, { productId: 'p' }));
  server.refuses = 'GET';
  await act(() => result.current.mapping.mapM.mutateAsync());
  await act(() => result.current.saveM.mutateAsync());
  expect(writes().map(({ body }) => body)).toMatchObject([
    { mappings: [{ lineId: 'l', productId: 'p', warehouseId: 'w' }] },
    { lines: [{ productId: 'p' }] },
  ]);
});

test('a mapping after a save keeps the saved quantity, even if the refetches have failed', async () => {
  const { result, server } = await open('external', { nameSnapshot: 'Грунт' });
  act(() => result.current.form.set({ 'quantity:0': '7' }));
  act(() => result.current.mapping.choose(0, { productId: 'p' }));
  server.refuses = 'GET';
  await act(() => result.current.saveM.mutateAsync());
  await act(() => result.current.mapping.mapM.mutateAsync());
  await waitFor(() => expect(result.current.shipment?.lines?.[0]?.productId).toBe('p'));
  expect(result.current.form.getValues()['quantity:0']).toBe('7');
});

test('a reopened draft does not offer the lines from before its save for editing', async () => {
  const { result, unmount, server } = await open('internal', { productId: 'p' });
  act(() => result.current.form.set({ 'quantity:0': '7' }));
  server.refuses = 'GET';
  await act(() => result.current.saveM.mutateAsync());
  unmount();
  await new Promise((resolve) => setTimeout(resolve, 20));

  const reopened = renderHookInApp(() => useShipmentDetail('s', true, jest.fn())).result;
  await waitFor(() => expect(reopened.current.shipmentQ.isError).toBe(true), { timeout: 4000 });
  expect(reopened.current.isEditable).toBe(false);
});

test('a chosen product does not move to another line when a colleague adds one above', async () => {
  const { result, server } = await open('external', { nameSnapshot: 'Грунт' });
  act(() => result.current.mapping.choose(0, { productId: 'p' }));
  server.lineIds = ['new', 'l'];
  await act(refreshShipments);
  await waitFor(() => expect(result.current.shipment?.lines).toHaveLength(2));
  expect(result.current.mapping.canMap).toBe(false);
});

test.each([
  ['save', 'PATCH'],
  ['refetch', 'GET'],
])('a draft reopened while its %s runs waits for the saved lines', async (_, slowMethod) => {
  const { result, unmount } = await open('internal', { productId: 'p' });
  const slow = held();
  let quantity = '2';
  const calls = fakeBackend(async ({ method }) => {
    if (method === slowMethod) await slow.until;
    if (method === 'PATCH') quantity = '7';
    return { body: { id: 's', status: 'draft', lines: [{ id: 'l', productId: 'p', quantity }] } };
  });
  act(() => result.current.form.set({ 'quantity:0': '7' }));
  act(() => result.current.saveM.mutate());
  await waitFor(() => expect(calls.at(-1)?.method).toBe(slowMethod));
  unmount();

  const reopened = renderHookInApp(() => useShipmentDetail('s', true, jest.fn())).result;
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(reopened.current.isEditable).toBe(false);
  await slow.release();
  await waitFor(() => expect(reopened.current.form.getValues()['quantity:0']).toBe('7'));
});
