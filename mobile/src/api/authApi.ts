import { apiRequest } from '@/lib/apiClient';
import type { SessionTokens } from '@/session/authStore';

/** Without tokens the address has to be confirmed first. */
export type AccountAnswer = Partial<SessionTokens> & {
  requiresEmailVerification?: boolean | null;
  email?: string | null;
};

export type SelfRegistration = {
  email: string;
  password: string;
  name: string;
  companyName: string;
};

export type InvitationRegistration = {
  token: string;
  email: string;
  password: string;
  name: string;
};

export const mobileSelfRegister = (body: SelfRegistration) =>
  apiRequest<AccountAnswer>('/auth/mobile/self-register', 'POST', body);

export const mobileRegisterByInvitation = (body: InvitationRegistration) =>
  apiRequest<AccountAnswer>('/auth/mobile/register-invitation', 'POST', body);

export const mobileForgotPassword = (email: string) =>
  apiRequest('/auth/mobile/forgot-password', 'POST', { email });

export const mobileResetPassword = (token: string, newPassword: string) =>
  apiRequest('/auth/mobile/reset-password', 'POST', { token, newPassword });

export const mobileVerifyEmail = (token: string) =>
  apiRequest<AccountAnswer>('/auth/mobile/verify-email', 'POST', { token });

export const mobileResendVerification = (email: string) =>
  apiRequest('/auth/mobile/resend-verification', 'POST', { email });
