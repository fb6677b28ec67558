import { apiRequest } from '@/lib/apiClient';

type PushDevice = {
  platform: 'android';
  token: string;
  deviceId: string;
  appVersion: string | null;
};

type PushDeviceRemoval = Pick<PushDevice, 'platform' | 'deviceId'> & { token?: string };

export type TestPushResult = { sent: number; failed: number; skipped?: number | string | null };

export const registerNotificationDevice = (body: PushDevice) =>
  apiRequest('/notifications/devices/register', 'POST', body);

export const unregisterNotificationDevice = (body: PushDeviceRemoval) =>
  apiRequest('/notifications/devices/unregister', 'POST', body);

export const sendTestPush = (body: { message?: string } = {}) =>
  apiRequest<TestPushResult>('/notifications/devices/test', 'POST', body);
