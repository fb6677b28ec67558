import { confirmedPicks, createLineOf, hasBadPrice, pickRowsOf } from './shipmentPicks';

const BOLT = { id: 'p', sku: 'Bolt-8', name: 'Болт', unit: 'шт', retailPrice: '5.50' };

test.each([
  ['1,5', '1 250', [{ quantity: '1.5000', unitPrice: '1250.0000' }]],
  ['2', ' ', [{ quantity: '2.0000', unitPrice: '5.50' }]],
  ['0', '3', []],
  ['много', '3', []],
])('quantity %p at price %p', (quantity, price, lines) => {
  const texts = { 'p:quantity': quantity, 'p:price': price };
  expect(hasBadPrice(BOLT, texts)).toBe(false);
  expect(confirmedPicks([BOLT], texts).map((one) => createLineOf(one, texts, 'w'))).toMatchObject(
    lines,
  );
});

test.each(['дорого', '-1'])('the price %p is refused', (price) => {
  expect(hasBadPrice(BOLT, { 'p:price': price })).toBe(true);
});

test.each([
  [' bOLT ', 2],
  ['0012', 2],
  ['гайка', 0],
])('the search %p leaves %p rows', (search, count) => {
  const line = { ...BOLT, productId: 'p', qty: '1', qtyFormatted: '1', primaryBarcode: '2000123' };
  expect(
    pickRowsOf([{ groupId: null, groupName: 'Без группы', lines: [line] }], search),
  ).toHaveLength(count);
});
