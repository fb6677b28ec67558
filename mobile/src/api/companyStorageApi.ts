/*
 * Wraps the endpoints for a company's storage usage and stored files, and formats byte counts for
 * display. Filters pass through `query`, which picks the named keys, and `withQuery`, which
 * appends them to the path. Sizes may arrive as strings because a JavaScript number is exact only
 * up to 2^53 - 1. The formatter accepts that loss since it rounds anyway, while the free-space
 * calculation stays in bigint.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type CompanyStorageUsage = {
  /** Whole numbers of bytes. A text can hold more than a number does exactly. */
  usedBytes: number | string;
  limitBytes: number | string;
  /** May pass 100. */
  usedPercent?: number | null;
  /** "warning" when nearly full, "exceeded" above the limit. */
  warningLevel?: string | null;
  /** From this day on uploads are refused. */
  enforceAfter?: string | null;
};

export type CompanyFileFolder = { folderCode: string; labelRu: string; count: number | null };

export type CompanyFile = {
  id: string;
  originalFilename?: string | null;
  sizeBytes: number | string;
  createdAt: string;
  authorDisplayName?: string | null;
  authorUserId?: string | null;
  entityType?: string | null;
  entityId?: string | null;
};

export type CompanyFilePage = { items: CompanyFile[]; total: number; pageSize: number };

export type CompanyFileFilter = {
  folder?: string;
  sort?: 'date' | 'size';
  page?: number;
  pageSize?: number;
};

export type CompanyFileIds = { ids: string[]; total: number; truncated: boolean };

/**
 * Either names the files one by one or takes in a whole folder. The literal `true` means a folder
 * alone does not type-check as a deletion request.
 */
type CompanyFileBulkDeletion = { ids: string[] } | { folder?: string; allInFolder: true };

export const fetchCompanyStorageUsage = () =>
  apiRequest<CompanyStorageUsage>('/company/storage/usage', 'GET');

export const listCompanyFileFolders = () =>
  apiRequest<CompanyFileFolder[]>('/company/files/folders', 'GET');

/** Pages count from 1, so a zero stands for "not given". */
export const listCompanyFiles = ({ folder, sort, page, pageSize }: CompanyFileFilter = {}) =>
  apiRequest<CompanyFilePage>(
    withQuery(
      '/company/files',
      query(
        { folder, sort, page: page || undefined, pageSize: pageSize || undefined },
        'folder',
        'sort',
        'page',
        'pageSize',
      ),
    ),
    'GET',
  );

/** The URL may be a path on the backend. */
export const getCompanyFileDownloadUrl = (id: string) =>
  apiRequest<{ url: string }>(path`/company/files/${id}/download`, 'GET');

export const deleteCompanyFile = (id: string) => apiRequest(path`/company/files/${id}`, 'DELETE');

export const listCompanyFileIds = (filter: { folder?: string } = {}) =>
  apiRequest<CompanyFileIds>(withQuery('/company/files/ids', query(filter, 'folder')), 'GET');

/**
 * The reply lists failures beside the deleted count, so a resolved call alone does not show that
 * every file is gone.
 */
export const bulkDeleteCompanyFiles = (body: CompanyFileBulkDeletion) =>
  apiRequest<{ deleted: number; failed: unknown[] }>('/company/files/bulk-delete', 'POST', body);

/**
 * Must stay sorted from largest to smallest, because the formatter takes the first unit whose
 * `from` is reached. Gigabytes start at 1, so 500 MB is not shown as a fraction of a gigabyte.
 */
const SIZE_UNITS = [
  { label: 'ГБ', bytes: 1024 ** 3, from: 1, decimals: 2 },
  { label: 'МБ', bytes: 1024 ** 2, from: 0.1, decimals: 1 },
  { label: 'КБ', bytes: 1024, from: 0.1, decimals: 1 },
];

/**
 * Input that is not a finite positive number gives "0 Б". 1536 bytes miss the first two thresholds
 * and give "1.5 КБ"; 100 bytes are below 0.1 KB and fall through to "100 Б".
 */
export function formatStorageGb(size: number | string): string {
  const bytes = Number(size);
  if (!Number.isFinite(bytes) || bytes <= 0) return '0 Б';
  for (const unit of SIZE_UNITS) {
    const amount = bytes / unit.bytes;
    if (amount < unit.from) continue;
    // Amounts of 10 or more lose one decimal: 2 GB reads "2.00 ГБ", 15 GB reads "15.0 ГБ".
    return `${amount.toFixed(amount < 10 ? unit.decimals : unit.decimals - 1)} ${unit.label}`;
  }
  return `${Math.round(bytes)} Б`;
}

/** Exact at any size. */
export function storageFreeBytes(used: number | string, limit: number | string): bigint {
  // `BigInt` throws on a fraction or on text that is not a whole number, so both values must be
  // whole. With 120 used of 100 the difference is -20n, and the result is 0n.
  const free = BigInt(limit) - BigInt(used);
  return free > 0n ? free : 0n;
}
