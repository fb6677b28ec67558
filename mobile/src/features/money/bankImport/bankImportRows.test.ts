import {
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
  const ready = { isRunning: false, isCompared: true, accountId: 'bank', isReviewed: true };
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
