import { askToDiscard } from '@/toast/systemAlert';

/** What would be lost with a card or screen: a form, or several. */
export type Leaving = { hasUnsent: () => boolean; reset: () => void };

/**
 * For a card that closes: asks before typed text is lost. What the user chose not to save is then
 * forgotten; after a save without a response it would be there again in the next opening.
 */
export function leaveForm({ hasUnsent, reset }: Leaving, leave: () => void) {
  if (!hasUnsent()) return leave();
  askToDiscard(() => {
    reset();
    leave();
  });
}
