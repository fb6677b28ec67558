import { askToConfirm } from '@/toast/systemAlert';
import { isAnythingChanging } from './writes';

/** For a sign-out or a company switch, which drops the saves that have not reached the server yet. */
export function leaveSession(action: string, leave: () => void) {
  if (!isAnythingChanging()) return leave();
  askToConfirm(
    'Изменения ещё сохраняются',
    'Подождите немного, иначе они могут пропасть.',
    action,
    leave,
  );
}
