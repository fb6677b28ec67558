import { isAnythingChanging } from '@/data/writes';
import { sessionHoldsText } from '@/session/sessionStore';
import { askToConfirm, askToDiscard } from '@/toast/systemAlert';
import { hasTypedText } from './sectionBackStack';

/**
 * For a sign-out or a company switch, which drops typed text and the saves that have not reached the
 * server yet.
 */
export function leaveSession(action: string, leave: () => void) {
  if (isAnythingChanging()) {
    askToConfirm(
      'Изменения ещё сохраняются',
      'Подождите немного, иначе они могут пропасть.',
      action,
      leave,
    );
  } else if (hasTypedText() || sessionHoldsText()) askToDiscard(leave);
  else leave();
}
