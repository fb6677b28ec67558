import { askToConfirm } from '@/toast/systemAlert';

type Attempts = { isUnanswered: () => boolean };

/**
 * For what must not be done twice: when the last attempt of this form or action got no response, it
 * may have worked, so the next one asks first. `what` begins with the verb: "Провести сверку".
 */
export function askToRepeat(
  { isUnanswered }: Attempts,
  what: string,
  warning: string,
  run: () => void,
) {
  if (!isUnanswered()) return run();
  askToConfirm(`${what} ещё раз?`, warning, what.split(' ')[0] ?? what, run);
}

/** The same for a button that creates a record, perhaps in a list that is out of sight. */
export const createOnce = (attempts: Attempts, create: () => void) =>
  askToRepeat(
    attempts,
    'Создать',
    'На прошлую попытку сервер не ответил, но запись могла появиться. Проверьте список, чтобы не создать вторую такую же.',
    create,
  );
