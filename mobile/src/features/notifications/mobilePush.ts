import { randomUUID } from 'expo-crypto';
import {
  registerNotificationDevice,
  unregisterNotificationDevice,
} from '@/api/notificationDevicesApi';
import { trimmedText } from '@/format/looseValues';
import { appVersion } from '@/platform/config';
import {
  canReceivePushes,
  ensureNotificationPermission,
  installationId,
  nativePushToken,
} from '@/platform/notifications';
import { secureGet, secureSet } from '@/platform/secureStorage';

const DEVICE_ID_KEY = 'qor_push_device_id_v1';
const NO_INSTALLATION = '00000000-0000-0000-0000-000000000000';

export const isMobilePushSupported = canReceivePushes;

/** The app runs on Android only. */
const getMobilePushPlatform = () => 'android' as const;

/** The same for as long as the app is installed. */
export async function getPushDeviceId(): Promise<string> {
  const stored = (await secureGet(DEVICE_ID_KEY).catch(() => null))?.trim();
  if (stored) return stored;
  const installation = knownInstallation();
  const id = `${getMobilePushPlatform()}-${installation ?? randomUUID()}`;
  await secureSet(DEVICE_ID_KEY, id).catch(() => {});
  return id;
}

function knownInstallation(): string | null {
  try {
    const id = installationId();
    return id && id !== NO_INSTALLATION ? id : null;
  } catch {
    return null;
  }
}

async function getNativePushToken(): Promise<string> {
  // Why the push service refuses is of no use to the user, and not in their language.
  const token = await nativePushToken().catch(() => null);
  const text = trimmedText(token);
  if (!text) throw new Error('Не удалось получить native push-токен устройства');
  return text;
}

export async function registerMobilePushOnServer() {
  if ((await ensureNotificationPermission()) !== 'granted') {
    throw new Error('Разрешение на уведомления не выдано');
  }
  const token = await getNativePushToken();
  await registerNotificationDevice({
    platform: getMobilePushPlatform(),
    token,
    deviceId: await getPushDeviceId(),
    appVersion: appVersion() || null,
  });
}

export async function unregisterMobilePushOnServer() {
  const token = await getNativePushToken().catch(() => null);
  await unregisterNotificationDevice({
    platform: getMobilePushPlatform(),
    deviceId: await getPushDeviceId(),
    ...(token ? { token } : {}),
  });
}
