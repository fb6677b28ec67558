import type { AccountResponse } from '@/api/authApi';
import { useAuthStore } from '@/session/authStore';
import { clearPersistedNavigationState } from '@/session/navigationPersistence';
import { watchSession } from '@/session/watchSession';

/**
 * A new account starts with its company's page. Returns the response; null when the user has signed
 * in elsewhere meanwhile, and must not be taken out of that session.
 * `isOpen` may keep the user out although the response has tokens.
 */
export async function openNewAccount(
  request: Promise<AccountResponse>,
  isOpen: (response: AccountResponse) => boolean = () => true,
) {
  const sessionEnded = watchSession();
  const response = await request;
  if (sessionEnded()) return null;
  const { accessToken, refreshToken } = response;
  // Without tokens there is no session to open.
  if (!accessToken || !refreshToken || !isOpen(response)) return response;
  const { setPendingInitialModuleKey, setSession } = useAuthStore.getState();
  setPendingInitialModuleKey('company');
  // A link can lead here while another user's session and screens are still stored on the device.
  await clearPersistedNavigationState();
  await setSession({ accessToken, refreshToken });
  return response;
}
