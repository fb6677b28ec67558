import { queryClient } from '@/lib/queryClient';
import { forgetLaunchLink } from '@/platform/launchLink';
import { useAuthStore } from './authStore';
import { resetSessionStores } from './sessionStore';

/** Nothing of one user or company is ever shown to the next. */
function dropSessionData() {
  void queryClient.cancelQueries();
  queryClient.clear();
  resetSessionStores();
}

/**
 * Runs inside the change of the session store, so that the screens of the next session, which are
 * rendered right after it, already find everything empty.
 */
export const dropDataWhenSessionChanges = () =>
  useAuthStore.subscribe((now, before) => {
    // The start of the app goes on with the stored session: nothing is there to be dropped yet.
    const isStart = now.loading !== before.loading;
    if (now.sessionNumber === before.sessionNumber || isStart) return;
    dropSessionData();
    // A sign-out opens the sign-in screen, never a link that was ignored during the session.
    if (before.accessToken) forgetLaunchLink();
  });
