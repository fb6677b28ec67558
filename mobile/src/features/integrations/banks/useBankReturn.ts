import { useEffect } from 'react';
import { refresh } from '@/lib/queryClient';
import { onIncomingLink } from '@/platform/incomingLinks';
import { launchLink } from '@/platform/launchLink';
import { integrationQueryKeys } from '../integrationQueryKeys';
import { handleSberOAuthUrl } from './sberOAuthLink';

/** Listens for the link with which the bank sends the user back, also while the screen is covered. */
export function useBankReturn() {
  useEffect(() => {
    const handled = new Set<string>();
    const receive = (url: string | null) => {
      // Also for a repeated link: a second connection can return with the very same text.
      if (handleSberOAuthUrl(url, handled)) void refresh(integrationQueryKeys.allBankConnections);
    };
    launchLink()?.then(receive, () => {});
    return onIncomingLink(receive);
  }, []);
}
