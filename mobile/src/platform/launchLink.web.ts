import type * as phone from './launchLink';

/** The navigation reads the address by itself. */
export const launchLink: typeof phone.launchLink = () => null;

export const forgetLaunchLink: typeof phone.forgetLaunchLink = () => {
  history.replaceState(null, '', '/');
};
