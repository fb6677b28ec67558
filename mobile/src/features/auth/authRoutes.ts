import type { NativeStackScreenProps } from '@react-navigation/native-stack';

/** All parameters are optional, and those of a link are whatever the link says: read them with `textParam`. */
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

/** A key that a link names twice arrives as a list: that counts as absent. */
export const textParam = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
