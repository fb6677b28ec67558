import { queryClient } from '@/lib/queryClient';
import { launchLink } from '@/platform/launchLink';
import { useAuthStore } from './authStore';
import { loadPersistedNavigationState } from './navigationPersistence';
import { profileQuery } from './useAuthProfile';

/** On a slow line the frame of the app shows before the answer who is signed in. */
const PATIENCE_MS = 300;

/** Settles when the first screen can be drawn. */
export async function restoreSession() {
  const [link] = await Promise.all([launchLink(), loadPersistedNavigationState()]);
  // Links lead to the signed-out screens. The sign-in screen restores the session once it is reached.
  if (link) return;
  await useAuthStore.getState().hydrate();
  if (!useAuthStore.getState().accessToken) return;
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS));
  await Promise.race([queryClient.prefetchQuery(profileQuery), patience]);
}
