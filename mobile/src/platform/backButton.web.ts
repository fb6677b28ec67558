import { hasOpenWindow } from '../components/windows';
import type * as phone from './backButton';

/** Escape stands in for the back button; an open modal window takes it for itself. */
export const onBackButton: typeof phone.onBackButton = (handler) => {
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && !hasOpenWindow()) handler();
  };
  document.addEventListener('keydown', onKey);
  return () => document.removeEventListener('keydown', onKey);
};
