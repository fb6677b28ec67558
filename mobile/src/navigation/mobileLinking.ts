import type { LinkingOptions } from '@react-navigation/native';
import { webAppBaseUrl } from '@/lib/webAppBaseUrl';
import { launchLink } from '@/platform/launchLink';

const PUBLIC_WEB_ADDRESS = 'https://tavrix.app';

/** Links in e-mails and invitations open the signed-out screens; nothing leads into a session. */
export const mobileLinking: LinkingOptions<object> = {
  prefixes: ['tavrix://', webAppBaseUrl().replace(/\/$/, ''), PUBLIC_WEB_ADDRESS],
  getInitialURL: launchLink,
  config: {
    screens: {
      auth: {
        screens: {
          login: 'login',
          register: 'register',
          forgotPassword: 'forgot-password',
          resetPassword: 'reset-password',
          checkEmail: 'check-email',
          verifyEmail: 'verify-email',
        },
      },
    },
  } as LinkingOptions<object>['config'],
};
