import { isAnythingChanging } from '@/data/writes';
import { askToConfirm } from '@/toast/systemAlert';
import { askToLeave } from './sectionBackStack';

/**
 * For a sign-out or a company switch, which drops typed text and the saves that have not reached the
 * server yet.
 */
export function leaveSession(action: string, leave: () => void) {
  if (!isAnythingChanging()) return askToLeave(leave);
  askToConfirm(
    'Изменения ещё сохраняются',
    'Подождите немного, иначе они могут пропасть.',
    action,
    leave,
  );
}
