import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import {
  bindThread,
  createBindCode,
  fetchBindCandidates,
  fetchContactThreads,
  type MessengerChannel,
  markThreadRead,
  openMessengerThread,
} from '@/api/commApi';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useRecordForm } from '@/data/useRecordForm';
import { asItems } from '@/lib/asItems';
import { refresh } from '@/lib/queryClient';
import { useKeptState } from '@/navigation/useKeptState';
import { commKeys, keysOfBoundThread } from '../commKeys';

export type ContactThreads = ReturnType<typeof useContactThreads>;

/** A contact's threads in one messenger: which is selected, and the three ways to bind another. */
export function useContactThreads(crmContactId: string, channel: MessengerChannel) {
  const enabled = crmContactId !== '';
  const threads = useList(
    {
      queryKey: commKeys.threads(crmContactId, channel),
      queryFn: () => fetchContactThreads(crmContactId, channel),
    },
    enabled,
  );
  const candidates = useList(
    {
      queryKey: commKeys.candidates(crmContactId, channel),
      queryFn: async () =>
        asItems(await fetchBindCandidates(crmContactId)).filter(
          ({ thread }) => thread?.channel === channel,
        ),
    },
    enabled,
  );

  // Stored, not derived: a reordered list must not move a half-typed reply to another chat.
  const [threadId, select] = useKeptState<string | null>(
    `comm-thread-${crmContactId}-${channel}`,
    () => null,
  );
  const first = threads.items[0];
  if (threadId === null && first) select(first.id);

  useEffect(() => {
    if (!threadId) return;
    // After a failure the count just stays.
    markThreadRead(threadId).then(
      () => refresh(commKeys.threads(crmContactId, channel)),
      () => {},
    );
  }, [threadId, crmContactId, channel]);

  const sheetKey = `comm-bind-${crmContactId}-${channel}`;
  // A store, because a bind that ends while the screen is covered closes the sheet.
  const [sheet] = useKeptState(sheetKey, () => createStore(() => false));
  const isSheetOpen = useStore(sheet);
  const setSheetOpen = (isOpen: boolean) => sheet.setState(isOpen, true);
  const chatForm = useRecordForm({ keptAs: `${sheetKey}/fields`, empty: { chatId: '' } });
  const bindChatM = useAction(
    async () => {
      const thread = await chatForm.submit(({ chatId }) =>
        openMessengerThread({ crmContactId, channel, externalChatId: chatId.trim() }),
      );
      setSheetOpen(false);
      select(thread.id);
      await refresh(...keysOfBoundThread(crmContactId));
    },
    { report: 'none', errorText: 'Не удалось привязать чат', keptAs: `${sheetKey}/send` },
  );

  const [codeStore] = useKeptState(`${sheetKey}/code`, () =>
    createStore<string | null>(() => null),
  );
  const bindCode = useStore(codeStore);
  const codeM = useAction(
    async () => codeStore.setState((await createBindCode(crmContactId)).code, true),
    { report: 'none', errorText: 'Не удалось получить код', keptAs: `${sheetKey}/generate` },
  );

  const bindCandidateM = useAction(
    async (candidateId: string) => {
      select((await bindThread(candidateId, crmContactId)).id);
      await refresh(...keysOfBoundThread(crmContactId));
    },
    {
      rowId: (candidateId) => candidateId,
      errorText: 'Не удалось привязать чат',
      keptAs: `${sheetKey}/candidates`,
    },
  );

  return {
    channel,
    threads: threads.items,
    threadsQ: threads.query,
    threadId,
    select,
    candidates: candidates.items,
    bindCandidateM,
    isSheetOpen,
    setSheetOpen,
    chatForm,
    bindChatM,
    bindCode,
    codeM,
  };
}
