import type { AccountAnswer } from '@/api/authApi';
import { useAuthStore } from '@/session/authStore';

/** A new account starts with its company's page. Without tokens there is no session to open. */
export async function openNewAccount({ accessToken, refreshToken }: AccountAnswer) {
  if (!accessToken || !refreshToken) return;
  const { setPendingInitialModuleKey, setSession } = useAuthStore.getState();
  setPendingInitialModuleKey('company');
  await setSession({ accessToken, refreshToken });
}
