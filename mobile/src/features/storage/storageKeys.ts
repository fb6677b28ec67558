import type { CompanyFileFilter } from '@/api/companyStorageApi';

export const storageKeys = {
  usage: ['company', 'storage', 'usage'],
  folders: ['company', 'files', 'folders'],
  page: (view: CompanyFileFilter) => ['company', 'files', view],
} as const;
