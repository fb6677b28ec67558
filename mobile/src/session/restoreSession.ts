import { queryClient } from '../lib/queryClient';
import { useAuthStore } from './authStore';
import { profileQuery } from './useAuthProfile';

/**
 * Begins before anything is drawn: otherwise everybody would see the sign-in screen first, and the
 * question who is signed in would wait for the whole frame.
 */
export async function restoreSession() {
  await useAuthStore.getState().hydrate();
  if (useAuthStore.getState().accessToken) await queryClient.prefetchQuery(profileQuery);
}
