import { useAuthStore } from './authStore';

/**
 * Returns a check of whether the session of this moment has ended since. Work that waits needs it:
 * by then the token may be that of another user or company.
 */
export function watchSession() {
  const { sessionNumber } = useAuthStore.getState();
  return () => useAuthStore.getState().sessionNumber !== sessionNumber;
}
