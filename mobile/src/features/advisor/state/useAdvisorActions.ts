import { useEffect, useRef, useState } from 'react';
import {
  type AdvisorDialog,
  type AdvisorMessage,
  confirmAdvisorAction,
  deleteAdvisorConversation,
  deleteAdvisorMessage,
  patchAdvisorSignal,
  renameAdvisorDialog,
} from '@/api/advisorApi';
import { exportAdvisorConversationPdf } from '@/api/advisorExportApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { useDownload } from '@/files/useDownload';
import { asItems } from '@/lib/asItems';
import { isUnder, queryClient, refresh, refreshWhere } from '@/lib/queryClient';
import { mobileNavAfterAdvisorConfirm } from '@/navigation/mobileNavFromWebAppHref';
import type { MobileNavTarget } from '@/navigation/moduleRoutes';
import { advisorDialogName } from '../advisorDialogLabel';
import { advisorKeys } from '../advisorKeys';
import type { AdvisorDialogs } from './useAdvisorDialogs';

export type AdvisorActions = ReturnType<typeof useAdvisorActions>;

type ProposedActionIds = { messageId: string; actionId: string };

/** Taken out at once: if the refetch failed, its button could create the record a second time. */
const dropConfirmedAction = (dialogId: string, { messageId, actionId }: ProposedActionIds) =>
  queryClient.setQueryData<{ items: AdvisorMessage[] }>(
    advisorKeys.messages(dialogId),
    (page) =>
      page && {
        items: asItems(page).map((message) => {
          if (message.id !== messageId) return message;
          const actions = message.payload?.actions?.filter(({ id }) => id !== actionId);
          return { ...message, payload: { ...message.payload, actions } };
        }),
      },
  );

/** What the user does with the advisor's proposals, its signals and whole dialogs. */
export function useAdvisorActions(
  { dialogId, dialog, closeDialog }: AdvisorDialogs,
  isActive: boolean,
  navigateFromAdvisor: (target: MobileNavTarget) => void,
) {
  const isWatching = useRef(isActive);
  useEffect(() => {
    isWatching.current = isActive;
    return () => {
      isWatching.current = false;
    };
  }, [isActive]);

  const confirmM = useAction(
    async (action: ProposedActionIds) => {
      if (!dialogId) throw new Error('Диалог не выбран');
      const result = await confirmAdvisorAction({ conversationId: dialogId, ...action });
      dropConfirmedAction(dialogId, action);
      const own = [advisorKeys.dialogs, advisorKeys.messages(dialogId), advisorKeys.allLimits];
      // An action may change records of any module, and the response names one at most.
      void refreshWhere((query) => !isUnder(own, query));
      await refresh(...own);
      const target = mobileNavAfterAdvisorConfirm(result);
      // A user who has left meanwhile is not pulled to another screen.
      if (target && isWatching.current) navigateFromAdvisor(target);
    },
    { errorText: 'Действие не выполнено' },
  );

  const hideSignalM = useAction(
    async (id: string) => {
      await patchAdvisorSignal(id, { status: 'dismissed' });
      await refresh(advisorKeys.signals);
    },
    { rowId: (id) => id, report: 'none' },
  );

  const [renamedId, setRenamedId] = useState<string | null>(null);
  const renameForm = useRecordForm({
    key: renamedId,
    empty: { title: dialog ? advisorDialogName(dialog) : '' },
  });
  const renameM = useAction(
    async () => {
      const title = renameForm.getValues().title.trim();
      if (!renamedId) throw new Error('Нет диалога');
      if (!title) throw new Error('Введите название');
      await renameAdvisorDialog(renamedId, title);
      setRenamedId((id) => (id === renamedId ? null : id));
      await refresh(advisorKeys.dialogs);
    },
    { subject: renamedId, errorText: 'Не удалось переименовать' },
  );

  const deleteDialogM = useAction(
    async (id: string) => {
      await deleteAdvisorConversation(id);
      // Taken out at once: if the refetch failed, the deleted dialog would open again as the first.
      queryClient.setQueryData<{ items: AdvisorDialog[] }>(advisorKeys.dialogs, (page) => ({
        items: asItems(page).filter((listed) => listed.id !== id),
      }));
      closeDialog(id);
      await refresh(advisorKeys.dialogs);
    },
    { rowId: (id) => id, errorText: 'Не удалось удалить диалог' },
  );

  const deleteMessageM = useAction(
    async (id: string) => {
      await deleteAdvisorMessage(id);
      await refresh(advisorKeys.messages(dialogId));
    },
    { rowId: (id) => id, report: 'none' },
  );

  const exportM = useDownload(
    async () => {
      if (!dialogId) throw new Error('Нет диалога');
      const { arrayBuffer, filename } = await exportAdvisorConversationPdf(dialogId);
      const name = filename || `advisor-chat-${dialogId.slice(0, 8)}.pdf`;
      return { arrayBuffer, filename: name.replace(/[^\w.-]+/g, '_'), title: 'Экспорт переписки' };
    },
    { open: 'share', errorText: 'Не удалось экспортировать PDF' },
  );

  return {
    navigateFromAdvisor,
    confirmM,
    hideSignalM,
    isRenaming: renamedId !== null,
    startRename: () => setRenamedId(dialogId),
    cancelRename: () => setRenamedId(null),
    renameForm,
    renameM,
    deleteDialogM,
    deleteMessageM,
    exportM,
  };
}
