import Constants from 'expo-constants';
import { localBackend } from './localBackend';

type AppConfig = { apiBaseUrl?: unknown; publicAdminOrigin?: unknown };

const extra = (): AppConfig => (Constants.expoConfig?.extra as AppConfig | undefined) ?? {};

const textOr = (value: unknown, fallback: string) =>
  typeof value === 'string' && value !== '' ? value : fallback;

export const apiBaseUrl = () => textOr(extra().apiBaseUrl, localBackend());
export const publicAdminOrigin = () => textOr(extra().publicAdminOrigin, '');
export const appDisplayName = () => textOr(Constants.expoConfig?.name, 'AI Tavrix');
export const appVersion = () => textOr(Constants.expoConfig?.version, '');
