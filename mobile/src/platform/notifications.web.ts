import type * as phone from './notifications';

// The browser app gets no pushes: its bell polls the backend. A journey taps one with this event.

export const showPushesInOpenApp: typeof phone.showPushesInOpenApp = () => {};

export const onNotificationTap: typeof phone.onNotificationTap = (listener) => {
  const onTap = (event: Event) => listener((event as CustomEvent<phone.NotificationTap>).detail);
  addEventListener('notificationtap', onTap);
  return () => removeEventListener('notificationtap', onTap);
};

export const lastNotificationTap: typeof phone.lastNotificationTap = () => null;

export const canReceivePushes: typeof phone.canReceivePushes = () => false;

export const installationId: typeof phone.installationId = () => null;

export const ensureNotificationPermission: typeof phone.ensureNotificationPermission = async () =>
  'denied';

export const nativePushToken: typeof phone.nativePushToken = async () => null;
