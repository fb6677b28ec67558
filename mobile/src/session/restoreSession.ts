import { queryClient } from '@/lib/queryClient';
import { useAuthStore } from './authStore';
import { loadPersistedNavigationState } from './navigationPersistence';
import { profileQuery } from './useAuthProfile';

/** On a slow line the frame of the app shows before the answer who is signed in. */
const PATIENCE_MS = 300;

/** Settles when the first screen can be drawn. */
export async function restoreSession() {
  await Promise.all([useAuthStore.getState().hydrate(), loadPersistedNavigationState()]);
  if (!useAuthStore.getState().accessToken) return;
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS));
  await Promise.race([queryClient.prefetchQuery(profileQuery), patience]);
}
