import type { AccountResponse } from '@/api/authApi';
import { useAuthStore } from '@/session/authStore';
import { clearPersistedNavigationState } from '@/session/navigationPersistence';

/** A new account starts with its company's page. Without tokens there is no session to open. */
export async function openNewAccount({ accessToken, refreshToken }: AccountResponse) {
  if (!accessToken || !refreshToken) return;
  const { setPendingInitialModuleKey, setSession } = useAuthStore.getState();
  setPendingInitialModuleKey('company');
  // A link can lead here while another user's session and screens are still stored on the device.
  await clearPersistedNavigationState();
  await setSession({ accessToken, refreshToken });
}
