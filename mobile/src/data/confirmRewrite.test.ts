import { useAlerts } from '@/toast/systemAlert';
import { confirmRewrite, rewriteTexts } from './confirmRewrite';
import { writeInTurn } from './writes';

test.each([
  { status: 'draft', edits: false, asks: null },
  { status: 'draft', edits: 'Правки будут заменены.', asks: 'Правки будут заменены.' },
  { status: 'signed', edits: false, asks: /подписан/ },
  { status: 'executed', edits: 'Правки будут заменены.', asks: /подписан.* Правки будут заменены/ },
] as const)('a text is rewritten after one question at most: $status, $edits', (row) => {
  const rewrite = jest.fn();
  confirmRewrite([null, { status: row.status }], row.edits, rewrite);
  const { alerts } = useAlerts.getState();
  if (row.asks) expect(alerts.at(-1)?.text).toMatch(row.asks);
  expect(rewrite).toHaveBeenCalledTimes(row.asks ? 0 : 1);
  useAlerts.setState({ alerts: [] });
});

test('a document is signed only after its text has been written anew', async () => {
  const done: string[] = [];
  const step = (name: string) => async () => {
    await null;
    done.push(name);
  };
  const corrected = writeInTurn(['document', 'd2'], step('corrected'));
  const rewritten = rewriteTexts(['d1', 'd2'], step('rewritten'));
  await corrected;
  await Promise.all([rewritten, writeInTurn(['document', 'd1'], step('signed'))]);
  expect(done).toEqual(['corrected', 'rewritten', 'signed']);
});
