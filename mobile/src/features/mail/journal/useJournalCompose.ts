import { useQuery } from '@tanstack/react-query';
import { createStore, useStore } from 'zustand';
import type { CorrespondenceItem } from '@/api/companyMailApi';
import { getCounterparty } from '@/api/money/counterparties';
import { useKeptState } from '@/navigation/useKeptState';
import type { ComposeContext } from '../composeContext';
import { buildReplyContext, resolveComposeDefaultTo } from '../mailComposeDefaults';
import { mailKeys } from '../mailQueries';

type Opening = { draftId: string; reply?: ComposeContext };

let draftCount = 0;
const newOpening = (reply?: ComposeContext): Opening => ({
  draftId: `mail-draft-${++draftCount}`,
  reply,
});

/** Whether the journal's composer is open, and with which context. */
export function useJournalCompose(
  recordId: string | null | undefined,
  hostContext: ComposeContext | undefined,
  emails: readonly CorrespondenceItem[],
) {
  const [store] = useKeptState(`mail-composer-${recordId}`, () =>
    createStore<Opening | null>(() => null),
  );
  const opened = useStore(store);
  const reply = opened?.reply;
  const base = reply ?? hostContext;

  const counterpartyId = base?.counterpartyId?.trim() ?? '';
  const { data: counterparty, isLoading } = useQuery({
    queryKey: mailKeys.counterparty(counterpartyId),
    queryFn: () => getCounterparty(counterpartyId),
    enabled: counterpartyId !== '' && !reply?.defaultTo,
  });

  const recipientOf = ({ defaultTo: explicit }: ComposeContext) =>
    reply?.defaultTo ||
    resolveComposeDefaultTo({
      explicit,
      counterparty,
      // An e-mail that is begun meanwhile would keep the other party of the newest one.
      correspondenceItems: isLoading ? [] : emails,
    });

  return {
    context: opened && base ? { ...base, defaultTo: recipientOf(base) } : null,
    draftId: opened?.draftId,
    title: reply ? 'Ответить' : 'Написать письмо',
    openNew: () => store.setState(newOpening(), true),
    openReply: (email: CorrespondenceItem) =>
      store.setState(newOpening(buildReplyContext(email, hostContext)), true),
    // A send that ends late closes only its own draft.
    close: () => store.setState((now) => (now === opened ? null : now), true),
  };
}
