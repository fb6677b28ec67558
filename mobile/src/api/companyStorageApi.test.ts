import { requestOf } from '@test/requestOf';
import { formatStorageGb, listCompanyFiles, storageFreeBytes } from './companyStorageApi';

test.each([
  ['GET /company/files', () => listCompanyFiles()],
  ['GET /company/files?folder=hr&page=2', () => listCompanyFiles({ page: 2, folder: 'hr' })],
  ['GET /company/files?sort=size', () => listCompanyFiles({ page: 0, pageSize: 0, sort: 'size' })],
])('%s', async (request, send) => {
  expect(await requestOf(send)).toEqual([request, undefined]);
});

test.each([
  [0, '0 Б'],
  [-5, '0 Б'],
  ['много', '0 Б'],
  [102, '102 Б'],
  [103, '0.1 КБ'],
  ['5000', '4.9 КБ'],
  [10_485, '10 КБ'],
  [102_400, '100 КБ'],
  [104_858, '0.1 МБ'],
  [10_485_760, '10 МБ'],
  [1_073_741_824, '1.00 ГБ'],
  [12_884_901_888, '12.0 ГБ'],
])('%s bytes are %s', (size, text) => {
  expect(formatStorageGb(size)).toBe(text);
});

test('free space is exact beyond the numbers that are, and never below zero', () => {
  expect(storageFreeBytes('1', '9007199254740994')).toBe(9007199254740993n);
  expect(storageFreeBytes(11, '10')).toBe(0n);
});
