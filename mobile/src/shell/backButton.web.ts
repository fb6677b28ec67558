import { rootNavigationRef } from '@/navigation/rootNavigation';
import { hasOpenModal } from '@/stores/modalStack';
import type * as phone from './backButton';

/**
 * Escape stands in for the back button. An open modal handles it first; an unhandled press
 * goes on to the navigation, as the phone's does.
 */
export const onBackButton: typeof phone.onBackButton = (handler) => {
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || hasOpenModal() || handler()) return;
    if (rootNavigationRef.canGoBack()) rootNavigationRef.goBack();
  };
  document.addEventListener('keydown', onKey);
  return () => document.removeEventListener('keydown', onKey);
};
