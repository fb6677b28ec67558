import type * as phone from './launchLink';

export const launchLink: typeof phone.launchLink = () =>
  location.pathname === '/' ? null : Promise.resolve(location.href);

export const newLaunchLink: typeof phone.newLaunchLink = async () => launchLink();

export const forgetLaunchLink: typeof phone.forgetLaunchLink = () => {
  history.replaceState(null, '', '/');
};
