import { apiBaseUrl } from '@/platform/config';

/** A file's URL: absolute ones as they are, others below the backend's. */
export function resolveDownloadUrl(address: string): string {
  const url = address.trim();
  return /^https?:\/\//.test(url) ? url : `${apiBaseUrl()}${url.startsWith('/') ? '' : '/'}${url}`;
}
