import { useEffect } from 'react';
import { refresh } from '@/lib/queryClient';
import { onIncomingLink } from '@/platform/incomingLinks';
import { forgetLaunchLink, newLaunchLink } from '@/platform/launchLink';
import { integrationQueryKeys } from '../integrationQueryKeys';
import { handleSberOAuthUrl } from './sberOAuthLink';

/** Listens for the link with which the bank sends the user back, also while the screen is covered. */
export function useBankReturn() {
  useEffect(() => {
    const handled = new Set<string>();
    const receive = (url: string | null) => {
      const isBankReturn = handleSberOAuthUrl(url, handled);
      // Also for a repeated link: a second connection can return with the very same text.
      if (isBankReturn) void refresh(integrationQueryKeys.allBankConnections);
      return isBankReturn;
    };
    newLaunchLink().then(
      (url) => receive(url) && forgetLaunchLink(),
      () => {},
    );
    return onIncomingLink(receive);
  }, []);
}
