import { apiBaseUrl } from '@/platform/config';

/** The company's web app lives where the API does, without the API prefix. */
export function webAppBaseUrl(): string {
  const base = apiBaseUrl();
  return base.replace(/\/api\/?$/, '') || base;
}
