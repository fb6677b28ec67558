type ReminderPushHandler = (reminderId?: string) => void;

/** Pushes are routed outside the shell, so the shell registers here how to open its overlay. */
let handler: ReminderPushHandler | null = null;

export function setReminderPushHandler(next: ReminderPushHandler | null) {
  handler = next;
}

/** False while no shell is there to show them. */
export const canOpenReminders = () => handler !== null;

export const openRemindersFromPush: ReminderPushHandler = (reminderId) => handler?.(reminderId);
