import { sumPostedShipmentAmounts } from './sumPostedShipmentAmounts';

const posted = (...amounts: (string | number | null | undefined)[]) =>
  amounts.map((totalAmount) => ({ status: 'posted', totalAmount }));

test.each([
  [[], 0],
  [[...posted('100.10', '200,20'), { status: 'draft', totalAmount: '50' }], 300.3],
  [posted(0.1, 0.2), 0.3],
  [posted(undefined, null, '', 'нет', '7'), 7],
])('%j are worth %p', (shipments, sum) => {
  expect(sumPostedShipmentAmounts(shipments)).toBe(sum);
});
