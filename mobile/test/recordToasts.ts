import { subscribeAppToast } from '@/toast/appToast';

const subscriptions: (() => void)[] = [];

/** The messages of the toasts from now until the test ends. */
export function recordToasts() {
  const toasts: string[] = [];
  subscriptions.push(subscribeAppToast((message) => toasts.push(message)));
  return toasts;
}

afterEach(() => {
  for (const unsubscribe of subscriptions.splice(0)) unsubscribe();
});
