/** The path of each signed-out screen that a link can open. */
export const AUTH_LINK_PATHS = {
  login: 'login',
  register: 'register',
  forgotPassword: 'forgot-password',
  resetPassword: 'reset-password',
  checkEmail: 'check-email',
  verifyEmail: 'verify-email',
};

export function isAuthLink(url: string) {
  const segments = url.replace(/[?#].*/, '').split('/');
  return Object.values(AUTH_LINK_PATHS).some((path) => segments.includes(path));
}
