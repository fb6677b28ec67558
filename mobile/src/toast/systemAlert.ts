import { createSessionStore } from '@/session/sessionStore';

export type AlertButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
};

export type AlertRequest = { id: number; title: string; text?: string; buttons: AlertButton[] };

/** Cleared at sign-out, so the next user never sees the previous user's alert. */
export const useAlerts = createSessionStore<{ alerts: AlertRequest[] }>(() => ({ alerts: [] }));

let lastId = 0;

/**
 * A confirmation, message or menu of actions. The platform's own alert takes three buttons at
 * most, ignores the app's theme and does not exist in a browser, so the app renders its own.
 */
export function systemAlert(title: string, text?: string, buttons: AlertButton[] = []) {
  const request = {
    id: ++lastId,
    title,
    text,
    buttons: buttons.length > 0 ? buttons : [{ text: 'OK' }],
  };
  // The same one is open after a double tap, or below a modal that has come back since.
  const isOther = (open: AlertRequest) => open.title !== title || open.text !== text;
  useAlerts.setState(({ alerts }) => ({ alerts: [...alerts.filter(isOther), request] }));
}

export const alertDone = (text: string) => systemAlert('Готово', text);

/** Asks before something that can't be undone; `action` is the title of the button that does it. */
export const askToConfirm = (
  title: string,
  text: string | undefined,
  action: string,
  onConfirm: () => void,
) =>
  systemAlert(title, text, [
    { text: 'Отмена', style: 'cancel' },
    { text: action, style: 'destructive', onPress: onConfirm },
  ]);

export const askToDelete = (title: string, text: string, onDelete: () => void) =>
  askToConfirm(title, text, 'Удалить', onDelete);

export function closeAlert(id: number, button?: AlertButton) {
  if (!useAlerts.getState().alerts.some((alert) => alert.id === id)) return;
  useAlerts.setState(({ alerts }) => ({ alerts: alerts.filter((alert) => alert.id !== id) }));
  // The handler may open a modal or navigate, so it runs after this alert has closed.
  if (button?.onPress) setTimeout(button.onPress, 0);
}

/** For what covers the screen that the questions are about: nobody could tell it later. */
export function cancelQuestions() {
  for (const { id, buttons } of useAlerts.getState().alerts) {
    const cancel = buttons.find(({ style }) => style === 'cancel');
    if (cancel) closeAlert(id, cancel);
  }
}
