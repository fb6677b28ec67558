import { webAppBaseUrl } from './webAppBaseUrl';

/** Opens the sign-up screen with the invitation's token, in the app or on the web. */
export const buildInviteLink = (token: string) =>
  `${webAppBaseUrl().replace(/\/+$/, '')}/register?inviteToken=${encodeURIComponent(token)}`;
