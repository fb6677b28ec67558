/*
 * Checks the requests behind the presentation calls against a fake backend that records them. A
 * row names the rule, makes one call and lists the parts of the request that matter to that rule.
 */
import { fakeBackend } from '@test/fakeBackend';
import { filePart, MultipartForm } from '@/lib/multipart';
import {
  exportPresentation,
  generatePresentationStructure,
  listPresentations,
  uploadPresentationFiles,
} from './presentationsApi';

/**
 * Both parts share the name 'files'; the second gives just a URI, so `filePart` has to work
 * without a name and a type.
 */
const files = new MultipartForm()
  .append('files', filePart('file:///a.pdf', 'a.pdf', 'application/pdf'))
  .append('files', filePart('file:///b'));

// In the filter row the empty status drops out while the offset of 0 stays.
test.each<[string, () => Promise<unknown>, object]>([
  ['a list without filters has no query', () => listPresentations(), { path: '/presentations' }],
  [
    'the first page names its offset',
    () => listPresentations({ offset: 0, limit: 20, taskId: 't', status: '', q: 'план' }),
    { path: '/presentations?q=%D0%BF%D0%BB%D0%B0%D0%BD&taskId=t&limit=20&offset=0' },
  ],
  [
    'an action sends an empty object',
    () => generatePresentationStructure('1'),
    { method: 'POST', path: '/presentations/1/structure/generate', body: {} },
  ],
  [
    'an export checks the quality and goes on whatever it finds',
    () => exportPresentation('1', 'pdf'),
    { body: { format: 'pdf', acknowledgeCritical: true, skipQa: false } },
  ],
  [
    'materials go as they were put together',
    () => uploadPresentationFiles('1', files),
    { method: 'POST', path: '/presentations/1/files', body: files },
  ],
])('%s', async (_, send, request) => {
  // An empty answer is enough, since these calls return it without reading it.
  const calls = fakeBackend(() => ({}));
  await send();
  // Fields that a row doesn't name are ignored, but the array's length counts: a second request
  // would fail the test.
  expect(calls).toMatchObject([request]);
});
