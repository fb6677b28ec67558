import { queryClient } from '@/lib/queryClient';
import { launchLink } from '@/platform/launchLink';
import { useAuthStore } from './authStore';
import { loadPersistedNavigationState } from './navigationPersistence';
import { profileQuery } from './useAuthProfile';

/** On a slow connection the shell shows before the profile has loaded. */
const PROFILE_WAIT_MS = 300;

/** Settles when the first screen can render. */
export async function restoreSession() {
  const [link] = await Promise.all([launchLink(), loadPersistedNavigationState()]);
  // Links lead to the signed-out screens. The sign-in screen restores the session once it is reached.
  if (link) return;
  await useAuthStore.getState().hydrate();
  if (!useAuthStore.getState().accessToken) return;
  const timeout = new Promise((resolve) => setTimeout(resolve, PROFILE_WAIT_MS));
  await Promise.race([queryClient.prefetchQuery(profileQuery), timeout]);
}
