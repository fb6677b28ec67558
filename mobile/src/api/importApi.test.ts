/*
 * Checks which request each import call sends, by running it against a fake backend that records
 * the calls. A row holds a title, the call and the parts of the request that matter.
 */
import { fakeBackend } from '@test/fakeBackend';
import {
  exportImportReportCsv,
  getImportIssues,
  getPreviewImportSession,
  uploadImportFile,
} from './importApi';

test.each<[string, () => Promise<unknown>, object]>([
  [
    'the preview always names its page',
    () => getPreviewImportSession('s'),
    { path: '/import/sessions/s/preview?page=1&limit=50' },
  ],
  ['all issues', () => getImportIssues('s'), { path: '/import/sessions/s/issues' }],
  [
    'open issues',
    () => getImportIssues('s', { status: 'open' }),
    { path: '/import/sessions/s/issues?status=open' },
  ],
  [
    'a file of unknown type is sent as bytes',
    () => uploadImportFile('s', { uri: 'file:///a.csv', name: 'a.csv' }),
    {
      method: 'POST',
      path: '/import/sessions/s/files',
      body: {
        fields: [
          {
            name: 'file',
            value: { uri: 'file:///a.csv', name: 'a.csv', type: 'application/octet-stream' },
          },
        ],
      },
    },
  ],
  [
    'the report is a file',
    () => exportImportReportCsv('s'),
    { method: 'GET', path: '/import/sessions/s/report.csv' },
  ],
])('%s', async (_, send, request) => {
  const calls = fakeBackend(() => ({}));
  await send();
  // Extra properties of a request are ignored here, but the array lengths must agree, so a call
  // that sent two requests would fail its row.
  expect(calls).toMatchObject([request]);
});
