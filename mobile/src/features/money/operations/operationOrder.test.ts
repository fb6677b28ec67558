import type { MoneyItem } from '@/api/money/items';
import type { MoneyOperation } from '@/api/money/operations';
import { itemStatsOf, lastUsedFirst, newestFirst } from './operationOrder';

const operation = (id: string, fields: Partial<MoneyOperation>) =>
  ({ id, type: 'expense', amount: '10', accountId: 'a', ...fields }) as MoneyOperation;

test('operations are sorted by day, then by creation time', () => {
  const operations = [
    operation('undated', { createdAt: '2026-05-20T10:00:00Z' }),
    operation('early', { operationDate: '2026-05-10', createdAt: '2026-05-10T08:00:00Z' }),
    operation('old', { operationDate: '2026-05-01', createdAt: '2026-05-21T08:00:00Z' }),
    operation('late', { operationDate: '2026-05-10T00:00:00Z', createdAt: '2026-05-10T09:00:00Z' }),
  ];
  expect(newestFirst(operations).map(({ id }) => id)).toEqual(['late', 'early', 'old', 'undated']);
});

test('articles are sorted by last use, then by last change, then by name', () => {
  const item = (id: string, name: string, updatedAt?: string) =>
    ({ id, name, type: 'expense', updatedAt }) as MoneyItem;
  const stats = itemStatsOf([
    operation('1', { itemId: 'rent', operationDate: '2026-05-02', amount: '100.50' }),
    operation('2', { itemId: 'fuel', operationDate: '2026-05-09', amount: 20 }),
    operation('3', { itemId: 'rent', operationDate: '2026-05-01', amount: undefined }),
    operation('4', { itemId: null, operationDate: '2026-05-10' }),
  ]);
  expect(stats.get('rent')).toMatchObject({ amount: 100.5, count: 2 });
  const items = [
    item('b', 'Ёлка'),
    item('new', 'Яблоки', '2026-05-30T00:00:00Z'),
    item('newer', 'Арбузы', '2026-05-31T00:00:00Z'),
    item('a', 'Доставка'),
    item('rent', 'Аренда'),
    item('fuel', 'Топливо'),
  ];
  const order = lastUsedFirst(items, stats).map(({ id }) => id);
  expect(order.slice(0, 2)).toEqual(['fuel', 'rent']);
  expect(order.indexOf('newer')).toBeLessThan(order.indexOf('new'));
  expect(order.indexOf('a')).toBeLessThan(order.indexOf('b'));
});
