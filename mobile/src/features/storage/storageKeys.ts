import type { CompanyFileFilter } from '@/api/companyStorageApi';

export const storageKeys = {
  usage: ['company', 'storage', 'usage'],
  files: ['company', 'files'],
  folders: ['company', 'files', 'folders'],
  page: (view: CompanyFileFilter) => ['company', 'files', view],
} as const;
