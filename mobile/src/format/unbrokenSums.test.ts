import { unbrokenSums } from './unbrokenSums';

test.each([
  ['Итого 1 250 000,5 ₽ за 3 дня', 'Итого 1_250_000,5_₽ за 3 дня'],
  ['от -12 000 до 900 ₽', 'от -12_000 до 900_₽'],
  ['26.12.2026 100 штук, заказ 12 3456', '26.12.2026 100 штук, заказ 12 3456'],
])('keeps the sums of "%s" together', (text, expected) => {
  expect(unbrokenSums(text).replace(/\u00a0/g, '_')).toBe(expected);
});
