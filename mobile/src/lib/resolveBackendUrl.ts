import { apiBaseUrl } from '@/platform/config';

/** A file's URL: absolute ones as they are, others below the backend's. */
export const resolveBackendUrl = (url: string): string =>
  /^https?:\/\//.test(url) ? url : `${apiBaseUrl()}${url.startsWith('/') ? '' : '/'}${url}`;
