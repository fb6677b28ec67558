import { login } from '@/lib/apiClient';
import { queryClient } from '@/lib/queryClient';
import { publicAdminOrigin } from '@/platform/config';
import { openExternalLink } from '@/platform/externalLink';
import { useAuthStore } from '@/session/authStore';
import { profileQuery } from '@/session/useAuthProfile';

const USE_ADMIN_CONSOLE = 'Откройте вход в консоли администратора в браузере.';

// Rejecting a superadmin remounts the sign-in screen, so the notice is kept here for the new one.
let noticeForNextScreen = '';

export const readSignInNotice = () => noticeForNextScreen;
export const forgetSignInNotice = () => {
  noticeForNextScreen = '';
};

export async function signIn(email: string, password: string, companyId?: string) {
  const { setSession, clearAuth } = useAuthStore.getState();
  await setSession(await login(email, password, companyId));

  const adminOrigin = publicAdminOrigin().replace(/\/$/, '');
  if (!adminOrigin || !(await isSuperadmin())) return;
  noticeForNextScreen = USE_ADMIN_CONSOLE;
  await clearAuth();
  // The notice explains where to go even if no browser opens.
  await openExternalLink(`${adminOrigin}/login`);
}

/** Shares the request that the shell makes at the same moment. */
async function isSuperadmin() {
  const profile = await queryClient.fetchQuery(profileQuery).catch(() => null);
  return profile?.user?.isSuperadmin === true;
}
