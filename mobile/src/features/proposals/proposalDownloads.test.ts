import { fakeBackend } from '@test/fakeBackend';
import { File } from 'expo-file-system';
import * as Sharing from 'expo-sharing';
import { rootNavigationRef } from '@/navigation/rootNavigation';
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

test('a file that arrives after the user has gone to another screen is not shared there', async () => {
  jest.spyOn(rootNavigationRef, 'isReady').mockReturnValue(true);
  const screen = jest.spyOn(rootNavigationRef, 'getCurrentRoute');
  screen.mockReturnValue({ key: 'crm', name: 'Main' });
  fakeBackend(({ path }) => {
    if (path.endsWith('-url')) return { body: { pdfUrl: '/1.pdf', docxUrl: '/1.docx' } };
    screen.mockReturnValue({ key: 'tasks', name: 'Main' });
    return { body: '%PDF' };
  });
  const shares = jest.mocked(Sharing.shareAsync).mock.calls.length;
  await downloadAndShareProposalPdf('p');
  screen.mockReturnValue({ key: 'crm', name: 'Main' });
  await downloadAndShareProposalDocx('p');
  expect(Sharing.shareAsync).toHaveBeenCalledTimes(shares);
});
