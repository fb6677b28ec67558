import type { MoneyOperation } from '@/api/money/operations';
import {
  bookedLines,
  formatImportPreviewDescription,
  type ImportRow,
  type ImportState,
  importBlockedReason,
  NEW_ITEM,
} from './bankImportRows';

const row = (change: Partial<ImportRow> = {}, error?: string): ImportRow => ({
  line: { operationDate: '2026-05-14', amount: 100, error },
  isSelected: true,
  type: 'expense',
  itemId: 'rent',
  counterpartyId: '',
  ...change,
});

test.each<[string | null, Partial<ImportState>]>([
  [null, {}],
  [null, { rows: [], accountId: '' }],
  ['Идёт импорт…', { isRunning: true, accountId: '' }],
  ['Выберите счёт/кассу для всех строк.', { accountId: '', isReviewed: false }],
  ['Отметьте галочку «Подтверждаю: проверил(а) превью…» ниже.', { isReviewed: false }],
  [
    'Нет строк для импорта: нужны отмеченные строки без ошибок.',
    { rows: [row({ isSelected: false }), row({}, 'Не читается')] },
  ],
  [
    'Создайте статью в строке («+ Новая статья…») или выберите другую статью.',
    { rows: [row({ itemId: '' }), row({ itemId: NEW_ITEM })] },
  ],
  ['Для каждой отмеченной строки выберите статью в таблице.', { rows: [row({ itemId: ' ' })] }],
  // Rows that stay out need nothing.
  [
    null,
    {
      rows: [
        row(),
        row({ itemId: '' }, 'Не читается'),
        row({ itemId: NEW_ITEM, isSelected: false }),
      ],
    },
  ],
])('the import waits for: %s', (reason, change) => {
  const ready = { isRunning: false, accountId: 'bank', isReviewed: true };
  const state = { rows: [row()], ...ready, ...change };
  expect(importBlockedReason(state)).toBe(reason);
});

test.each([
  [undefined, '—'],
  ['   ', '—'],
  [' Аренда ', 'Аренда'],
  ['я'.repeat(60), 'я'.repeat(60)],
  ['я'.repeat(61), `${'я'.repeat(60)}…`],
  [12.5, '12.5'],
  [{ purpose: 'Аренда' }, '{"purpose":"Аренда"}'],
])('the description %p is shown as %s', (value, shown) => {
  expect(formatImportPreviewDescription(value)).toBe(shown);
});

test('a payment counts as booked when its text was corrected, but not for another one of that sum', () => {
  const payment = (description: string, amount: number, error?: string) => {
    const { line, ...choices } = row({}, error);
    return { ...choices, line: { ...line, amount, description } };
  };
  const operation = (comment: string | null, amount: string, type = 'expense') =>
    ({ operationDate: '2026-05-14', amount, comment, type }) as MoneyOperation;
  const rows = [
    payment('Такси', 500),
    payment('Аренда', 500),
    payment('Оплата от клиента', 700, 'Это приход, а выбран тип «Расход».'),
    payment('Вода', 700),
    payment('Возврат', 900),
    payment('Связь', 300, 'Такая операция уже есть в журнале.'),
    payment('Почта', 300),
    payment('Залог', 800),
  ];
  const journal = [
    operation('Аренда', '500.00'),
    operation('Вода в офис', '700.00'),
    operation(null, '900.00', 'income'),
    operation('Связь', '300.00'),
    // Its type was corrected in the row, and the next preview starts from that of the statement.
    operation('Залог', '800.00', 'income'),
  ];
  const booked = [...bookedLines(rows, journal)];
  expect(booked.map(([{ description }, { comment }]) => [description, comment])).toEqual([
    ['Аренда', 'Аренда'],
    ['Связь', 'Связь'],
    ['Залог', 'Залог'],
    ['Вода', 'Вода в офис'],
  ]);
});
