import { createSessionStore } from '@/session/sessionStore';

export type AlertButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
};

export type AlertRequest = { id: number; title: string; text?: string; buttons: AlertButton[] };

/** A question about one user's record must not wait for the next user. */
export const useAlerts = createSessionStore<{ alerts: AlertRequest[] }>(() => ({ alerts: [] }));

let lastId = 0;

/**
 * A question or a message that must be answered. The platform's own alert takes three buttons at
 * the most, has none of the app's colours and does not exist in a browser, so the app draws it.
 */
export function systemAlert(title: string, text?: string, buttons: AlertButton[] = []) {
  // A double tap calls this twice before the first alert covers the button.
  if (useAlerts.getState().alerts.some((open) => open.title === title && open.text === text))
    return;
  const request = {
    id: ++lastId,
    title,
    text,
    buttons: buttons.length > 0 ? buttons : [{ text: 'OK' }],
  };
  useAlerts.setState(({ alerts }) => ({ alerts: [...alerts, request] }));
}

export const askToDelete = (title: string, text: string, onDelete: () => void) =>
  systemAlert(title, text, [
    { text: 'Отмена', style: 'cancel' },
    { text: 'Удалить', style: 'destructive', onPress: onDelete },
  ]);

export function answerAlert(id: number, button?: AlertButton) {
  if (!useAlerts.getState().alerts.some((alert) => alert.id === id)) return;
  useAlerts.setState(({ alerts }) => ({ alerts: alerts.filter((alert) => alert.id !== id) }));
  // The next window opens, or the screen changes, only after this one has gone.
  if (button?.onPress) setTimeout(button.onPress, 0);
}
