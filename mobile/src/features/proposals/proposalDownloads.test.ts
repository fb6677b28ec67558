import { fakeBackend } from '@test/fakeBackend';
import { File } from 'expo-file-system';
import * as Sharing from 'expo-sharing';
import { apiBaseUrl } from '@/platform/config';
import { useAuthStore } from '@/session/authStore';
import { downloadAndShareProposalDocx, downloadAndShareProposalPdf } from './proposalDownloads';

const { origin } = new URL(apiBaseUrl());

beforeEach(() => useAuthStore.setState({ accessToken: 'token' }));

test.each([
  ['/files/1.pdf', 'Bearer token'],
  [`${origin}/files/1.pdf`, 'Bearer token'],
  ['https://storage.example/1.pdf', undefined],
  [`${origin}@storage.example/1.pdf`, undefined],
])('the PDF at %s is fetched with the authorization %s', async (pdfUrl, authorization) => {
  const calls = fakeBackend(({ path }) => ({ body: path.endsWith('-url') ? { pdfUrl } : '%PDF' }));
  await downloadAndShareProposalPdf('p', 'Счёт № 7');
  expect(calls[1]?.headers.Authorization).toBe(authorization);
  const shared = jest.mocked(Sharing.shareAsync).mock.lastCall?.[0] ?? '';
  expect(new File(shared).name).toBe('Сч_т_7.pdf');
});

test.each([
  [null, 'DOCX ещё не сформирован'],
  ['/gone.docx', 'Не удалось загрузить DOCX (404)'],
])('the DOCX at %s fails with "%s"', async (docxUrl, message) => {
  fakeBackend(({ path }) => (path.endsWith('-url') ? { body: { docxUrl } } : { status: 404 }));
  await expect(downloadAndShareProposalDocx('p')).rejects.toThrow(message);
});
