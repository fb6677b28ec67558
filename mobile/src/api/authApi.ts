import { apiRequest } from '@/lib/apiClient';
import type { SessionTokens } from '@/session/authStore';

/** Without tokens the address has to be confirmed first. */
export type AccountResponse = Partial<SessionTokens> & {
  requiresEmailVerification?: boolean | null;
  email?: string | null;
};

type SelfRegistration = {
  email: string;
  password: string;
  name: string;
  companyName: string;
};

type InvitationRegistration = {
  token: string;
  email: string;
  password: string;
  name: string;
};

export const mobileSelfRegister = (body: SelfRegistration) =>
  apiRequest<AccountResponse>('/auth/mobile/self-register', 'POST', body);

export const mobileRegisterByInvitation = (body: InvitationRegistration) =>
  apiRequest<AccountResponse>('/auth/mobile/register-invitation', 'POST', body);

export const mobileForgotPassword = (email: string) =>
  apiRequest('/auth/mobile/forgot-password', 'POST', { email });

export const mobileResetPassword = (token: string, newPassword: string) =>
  apiRequest('/auth/mobile/reset-password', 'POST', { token, newPassword });

export const mobileVerifyEmail = (token: string) =>
  apiRequest<AccountResponse>('/auth/mobile/verify-email', 'POST', { token });

export const mobileResendVerification = (email: string) =>
  apiRequest('/auth/mobile/resend-verification', 'POST', { email });
