type ReminderPushHandler = (reminderId?: string) => void;

/** The reminders are an overlay of the shell, pushes are routed outside of it: they meet here. */
let handler: ReminderPushHandler | null = null;

export function setReminderPushHandler(next: ReminderPushHandler | null) {
  handler = next;
}

/** False while no shell is there to show them. */
export const canOpenReminders = () => handler !== null;

export const openRemindersFromPush: ReminderPushHandler = (reminderId) => handler?.(reminderId);
