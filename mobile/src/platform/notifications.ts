import {
  addNotificationResponseReceivedListener,
  getLastNotificationResponse,
  type NotificationResponse,
} from 'expo-notifications';

/** The user has tapped a push notification of this app. */
export type NotificationTap = { id: string; data: unknown };

function tapOf({ notification: { request } }: NotificationResponse): NotificationTap {
  const { trigger, content } = request;
  // A message that did not come through Expo's own service keeps its data beside the content.
  const message = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage?.data : undefined;
  return { id: request.identifier, data: content.data ?? message };
}

export function onNotificationTap(listener: (tap: NotificationTap) => void): () => void {
  const subscription = addNotificationResponseReceivedListener((response) =>
    listener(tapOf(response)),
  );
  return () => subscription.remove();
}

/** The tap that has started the app, or the last one since. */
export function lastNotificationTap(): NotificationTap | null {
  const response = getLastNotificationResponse();
  return response && tapOf(response);
}
