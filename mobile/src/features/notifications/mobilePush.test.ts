import { fakeBackend } from '@test/fakeBackend';
import * as SecureStore from 'expo-secure-store';
import {
  getPushDeviceId,
  registerMobilePushOnServer,
  unregisterMobilePushOnServer,
} from './mobilePush';

const mockPhone = {
  ensureNotificationPermission: jest.fn(async () => 'granted'),
  nativePushToken: jest.fn(async (): Promise<unknown> => ' token '),
  installationId: jest.fn((): string | null => 'f00d'),
};
jest.mock('@/platform/notifications', () => ({
  canReceivePushes: () => true,
  ensureNotificationPermission: () => mockPhone.ensureNotificationPermission(),
  nativePushToken: () => mockPhone.nativePushToken(),
  installationId: () => mockPhone.installationId(),
}));

jest.mock('expo-crypto', () => ({ randomUUID: require('node:crypto').randomUUID }));

const KEY = 'qor_push_device_id_v1';

beforeEach(() => SecureStore.deleteItemAsync(KEY));

test('a phone without an installation id gets a random one, and keeps it', async () => {
  mockPhone.installationId.mockReturnValueOnce('00000000-0000-0000-0000-000000000000');
  const id = await getPushDeviceId();
  expect(id).toMatch(/^android-[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(await getPushDeviceId()).toBe(id);
  await SecureStore.setItemAsync(KEY, ' android-7 ');
  expect(await getPushDeviceId()).toBe('android-7');
});

test('connects with its token, and disconnects also without one', async () => {
  const calls = fakeBackend(() => ({}));
  await registerMobilePushOnServer();
  mockPhone.nativePushToken.mockRejectedValueOnce(new Error('no service'));
  await unregisterMobilePushOnServer();
  const device = { platform: 'android', deviceId: 'android-f00d' };
  expect(calls.map(({ path, body }) => [path, body])).toEqual([
    ['/notifications/devices/register', { ...device, token: 'token', appVersion: null }],
    ['/notifications/devices/unregister', device],
  ]);
});

test('tells in Russian why a phone can not be connected, and sends nothing', async () => {
  const calls = fakeBackend(() => ({}));
  mockPhone.ensureNotificationPermission.mockResolvedValueOnce('denied');
  await expect(registerMobilePushOnServer()).rejects.toThrow('Разрешение на уведомления не выдано');
  mockPhone.nativePushToken.mockResolvedValueOnce(' ');
  await expect(registerMobilePushOnServer()).rejects.toThrow(
    'Не удалось получить native push-токен устройства',
  );
  expect(calls).toEqual([]);
});
