import { fakeBackend } from '@test/fakeBackend';
import { apiBaseUrl } from '@/platform/config';
import { useAuthStore } from '@/session/authStore';
import { fetchProposal } from './proposalDownloads';

const { origin } = new URL(apiBaseUrl());

beforeEach(() => useAuthStore.setState({ accessToken: 'token' }));

test.each([
  ['/files/1.pdf', 'Bearer token'],
  [`${origin}/files/1.pdf`, 'Bearer token'],
  ['https://storage.example/1.pdf', undefined],
  [`${origin}@storage.example/1.pdf`, undefined],
])('the PDF at %s is fetched with the authorization %s', async (pdfUrl, authorization) => {
  const calls = fakeBackend(({ path }) => ({ body: path.endsWith('-url') ? { pdfUrl } : '%PDF' }));
  const { filename } = await fetchProposal('pdf', { id: 'p', title: 'Счёт № 7' }, false);
  expect(calls[1]?.headers.Authorization).toBe(authorization);
  expect(filename).toBe('Сч_т_7.pdf');
});

test.each([
  [null, 'DOCX ещё не сформирован'],
  ['/gone.docx', 'Не удалось загрузить DOCX (404)'],
])('the DOCX at %s fails with "%s"', async (docxUrl, message) => {
  fakeBackend(({ path }) => (path.endsWith('-url') ? { body: { docxUrl } } : { status: 404 }));
  await expect(fetchProposal('docx', { id: 'p', title: '' }, false)).rejects.toThrow(message);
});

test('a look at a draft that has no file yet doesn’t finish it', async () => {
  const calls = fakeBackend(() => ({ body: { pdfUrl: null } }));
  const download = fetchProposal('pdf', { id: 'p', title: '' }, true);
  await expect(download).rejects.toThrow('PDF ещё не сформирован');
  expect(calls.map(({ method }) => method)).toEqual(['GET']);
});
