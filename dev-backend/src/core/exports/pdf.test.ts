import assert from 'node:assert/strict';
import { test } from 'node:test';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { pdfOf } from './pdf';

test('the text of a PDF can be selected, and no cell is cut', async () => {
  const columns = ['Материал', 'Металлочерепица', 'Фальц'];
  const file = pdfOf({
    title: 'Смета',
    blocks: [{ columns, rows: [['Покрытие, м²', 318.5, null]] }],
  });
  const page = await (await getDocument({ data: new Uint8Array(file) }).promise).getPage(1);
  const { items } = await page.getTextContent();
  const words = items.flatMap((item) => ('str' in item && item.str.trim() ? [item.str] : []));
  assert.deepEqual(words, ['Смета', ...columns, 'Покрытие, м²', '318,5']);
});
