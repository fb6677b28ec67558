import type * as phone from './notifications';

// The browser app gets no pushes: its bell asks the backend.

export const onNotificationTap: typeof phone.onNotificationTap = () => () => {};

export const lastNotificationTap: typeof phone.lastNotificationTap = () => null;
