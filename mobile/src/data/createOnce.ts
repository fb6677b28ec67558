import { askToConfirm } from '@/toast/systemAlert';

type Attempts = { isUnanswered: boolean | (() => boolean) };

/**
 * For a button that creates a record, with its form or else its action. When the last creation got
 * no response, the record may be there, perhaps in a list that is out of sight, so a second try
 * asks first.
 */
export function createOnce({ isUnanswered }: Attempts, create: () => void) {
  if (!(typeof isUnanswered === 'function' ? isUnanswered() : isUnanswered)) return create();
  askToConfirm(
    'Создать ещё раз?',
    'На прошлую попытку сервер не ответил, но запись могла появиться. Проверьте список, чтобы не создать вторую такую же.',
    'Создать',
    create,
  );
}
