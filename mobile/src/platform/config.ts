import Constants from 'expo-constants';
import { localBackend } from './localBackend';

type AppConfig = { apiBaseUrl?: unknown; publicAdminOrigin?: unknown };

const extra = (): AppConfig => (Constants.expoConfig?.extra as AppConfig | undefined) ?? {};

const textOr = (value: unknown, fallback: string) =>
  typeof value === 'string' && value !== '' ? value : fallback;

/** Without a slash at its end: every path begins with one. */
export const apiBaseUrl = () => textOr(extra().apiBaseUrl, localBackend()).replace(/\/$/, '');
export const publicAdminOrigin = () => textOr(extra().publicAdminOrigin, '');
export const appDisplayName = () => textOr(Constants.expoConfig?.name, 'AI Tavrix');
export const appVersion = () => textOr(Constants.expoConfig?.version, '');
