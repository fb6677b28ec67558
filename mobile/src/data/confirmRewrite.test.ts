import { useAlerts } from '@/toast/systemAlert';
import { confirmRewrite } from './confirmRewrite';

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
