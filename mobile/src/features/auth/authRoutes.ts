import type { NativeStackScreenProps } from '@react-navigation/native-stack';

/**
 * All parameters are optional, and those of a link are whatever the link says (a key named twice
 * arrives as a list): read them with `trimmedText`.
 */
export type AuthStackParams = {
  login: { resetSuccess?: boolean } | undefined;
  register: { inviteToken?: string } | undefined;
  forgotPassword: undefined;
  resetPassword: { token?: string } | undefined;
  checkEmail: { email?: string } | undefined;
  verifyEmail: { token?: string } | undefined;
};

export type AuthScreenProps<Route extends keyof AuthStackParams> = NativeStackScreenProps<
  AuthStackParams,
  Route
>;
