import { askToConfirm } from '@/toast/systemAlert';
import type { Form } from './useRecordForm';

/**
 * For the button of a create form. When the last creation got no response, the record may be there,
 * perhaps in a list that is out of sight, so a second try asks first.
 */
export function createOnce<Fields>(form: Form<Fields>, create: () => void) {
  if (!form.isUnanswered()) return create();
  askToConfirm(
    'Создать ещё раз?',
    'На прошлую попытку сервер не ответил, но запись могла появиться. Проверьте список, чтобы не создать вторую такую же.',
    'Создать',
    create,
  );
}
