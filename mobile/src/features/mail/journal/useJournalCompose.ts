import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { CorrespondenceItem } from '@/api/companyMailApi';
import { getCounterparty } from '@/api/money/counterparties';
import type { ComposeContext } from '../composeContext';
import { buildReplyContext, resolveComposeDefaultTo } from '../mailComposeDefaults';
import { mailKeys } from '../mailQueries';

/** Whether the journal's composer is open, and with which context. */
export function useJournalCompose(
  hostContext: ComposeContext | undefined,
  emails: readonly CorrespondenceItem[],
) {
  const [opened, setOpened] = useState<{ reply?: ComposeContext } | null>(null);
  const reply = opened?.reply;
  const base = reply ?? hostContext;

  const counterpartyId = base?.counterpartyId?.trim() ?? '';
  const { data: counterparty } = useQuery({
    queryKey: mailKeys.counterparty(counterpartyId),
    queryFn: () => getCounterparty(counterpartyId),
    enabled: counterpartyId !== '' && !reply?.defaultTo,
  });

  const recipientOf = ({ defaultTo: explicit }: ComposeContext) =>
    reply?.defaultTo ||
    resolveComposeDefaultTo({ explicit, counterparty, correspondenceItems: emails });

  return {
    context: opened && base ? { ...base, defaultTo: recipientOf(base) } : null,
    title: reply ? 'Ответить' : 'Написать письмо',
    openNew: () => setOpened({}),
    openReply: (email: CorrespondenceItem) =>
      setOpened({ reply: buildReplyContext(email, hostContext) }),
    close: () => setOpened(null),
  };
}
