import assert from 'node:assert/strict';
import { test } from 'node:test';
import { readSheet } from 'read-excel-file/node';
import { xlsxOf } from './xlsx';

test('an XLSX reader gets back every cell, also beyond column Z', async () => {
  const columns = Array.from({ length: 28 }, (_, index) => `День ${index + 1}`);
  const row = ['Окна & <двери>', null, ...columns.slice(2).map((_, index) => index + 0.5)];
  const file = xlsxOf({ title: 'Табель: май/июнь', blocks: [{ columns, rows: [row] }] });
  assert.deepEqual(await readSheet(file), [columns, row]);
});
