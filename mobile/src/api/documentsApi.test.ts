/*
 * Tests the document calls through their common entry point. One table compares method, URL and
 * body for each call; another runs both export functions against a fake backend and checks how the
 * fallback headers are read; the last covers the texts shown for a reason.
 */
import { fakeBackend } from '@test/fakeBackend';
import { requestOf } from '@test/requestOf';
import {
  analyzeDocument,
  attachFile,
  attachFiles,
  compareDocumentVersions,
  describeDocumentExportFallbackReason,
  extractLegalEntityRequisites,
  fetchDocumentExportFile,
  fetchTemplateSampleFinalExportFile,
  listDocuments,
  saveDocumentAsTemplate,
  searchDocuments,
} from './documentsApi';

/**
 * Has no type on purpose of the upload rows, which expect a default to be filled in.
 */
const scan = { uri: 'file:///scan', name: 'Скан' };
const photo = { uri: 'file:///photo', name: 'Фото.png', type: 'image/png' };
/**
 * The form part expected for `scan`: a file without a type is sent as "application/octet-stream".
 */
const scanPart = { ...scan, type: 'application/octet-stream' };

// The first column is both the test's name and the expected request. The rows fix several rules:
// zero and false stay in the URL, null is dropped, parameters follow the order of the key list and
// not of the argument, and an empty search text is still sent. For uploads the body is a list of
// name and part pairs, in sending order.
test.each([
  ['GET /documents', () => listDocuments(), undefined],
  ['GET /documents/search?q=&limit=20&offset=0', () => searchDocuments(''), undefined],
  [
    'GET /documents?type=contract&scope=hr&createdByMe=false&limit=0&offset=0',
    () => listDocuments({ offset: 0, limit: 0, createdByMe: false, type: 'contract', scope: 'hr' }),
    undefined,
  ],
  [
    'GET /documents/search?q=%D0%B0%D0%BA%D1%82+%26+%D1%81%D1%87%D1%91%D1%82&limit=20&offset=0',
    () => searchDocuments('акт & счёт'),
    undefined,
  ],
  ['GET /documents/a%2Fb/versions/compare', () => compareDocumentVersions('a/b'), undefined],
  [
    'GET /documents/1/versions/compare?rightVersion=2',
    () => compareDocumentVersions('1', { leftVersion: null, rightVersion: 2 }),
    undefined,
  ],
  ['POST /documents/1/analyze', () => analyzeDocument('1'), {}],
  ['POST /documents/1/save-as-template', () => saveDocumentAsTemplate('1'), {}],
  ['POST /documents/1/file', () => attachFile('1', scan), [['file', scanPart]]],
  [
    'POST /documents/1/files',
    () => attachFiles('1', [photo, scan]),
    [
      ['files', photo],
      ['files', scanPart],
    ],
  ],
  [
    'POST /documents/extract-requisites',
    () => extractLegalEntityRequisites(photo),
    [['file', photo]],
  ],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});

// Columns are the mark header, the reason header, and the two expected results. They cover a
// padded, mixed-case mark, a blank reason that becomes null, an unknown mark that is ignored, and
// no headers at all.
test.each([
  [' Original-File ', ' conversion_timeout ', 'original-file', 'conversion_timeout'],
  ['original-file', '  ', 'original-file', null],
  ['converted', undefined, undefined, null],
  [undefined, undefined, undefined, null],
])('an export marked %p because of %p', async (fallback, reason, fallbackMode, fallbackReason) => {
  // An undefined header is left out altogether, while the reason of two spaces is truthy and
  // really sent, which exercises the trimming.
  const calls = fakeBackend(() => ({
    body: 'file',
    headers: {
      'content-disposition': 'attachment; filename="act.pdf"',
      'content-type': 'application/pdf',
      ...(fallback ? { 'x-export-fallback': fallback } : {}),
      ...(reason ? { 'x-export-fallback-reason': reason } : {}),
    },
  }));
  // `toEqual` treats an undefined property like a missing one, so this also fits results that have
  // no `fallbackMode` key.
  const file = {
    arrayBuffer: expect.anything(),
    filename: 'act.pdf',
    contentType: 'application/pdf',
    fallbackMode,
    fallbackReason,
  };
  // `as const` keeps `format` as the literal "pdf"; a plain string would not fit the parameter's
  // type.
  const sample = { type: 'contract', title: 'Договор', format: 'pdf' } as const;
  expect(await fetchDocumentExportFile('1', 'pdf')).toEqual(file);
  expect(await fetchTemplateSampleFinalExportFile(sample)).toEqual(file);
  // The array must match in length too, so this also proves that each function made one request,
  // in this order.
  expect(calls).toMatchObject([
    { method: 'GET', path: '/documents/1/export?format=pdf' },
    { method: 'POST', path: '/documents/template-samples/final-export', body: sample },
  ]);
});

// Null and an empty text share one sentence, and an unknown code appears inside the general one.
test.each([
  [null, 'Исходный файл будет скачан без конвертации.'],
  ['', 'Исходный файл будет скачан без конвертации.'],
  ['busy', 'Конвертация недоступна (busy). Исходный файл будет скачан без конвертации.'],
])('the reason %p is shown to the user', (reason, text) => {
  expect(describeDocumentExportFallbackReason(reason)).toBe(text);
});
