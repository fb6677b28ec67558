import type * as phone from './incomingLinks';

// A browser can't hand a link to a running tab, so a page of the same origin broadcasts it.
export const onIncomingLink: typeof phone.onIncomingLink = (listener) => {
  const channel = new BroadcastChannel('app-links');
  channel.onmessage = ({ data }) => listener(String(data));
  return () => channel.close();
};
