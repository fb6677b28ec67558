import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import {
  applyDocumentRequisites,
  type Document,
  type DocumentPatch,
  type DocumentStatus,
  generateAiDocumentContent,
  getDocument,
  updateDocument,
} from '@/api/documentsApi';
import type { Counterparty } from '@/api/money/counterparties';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { queryClient } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { toRequisitesSource } from '../counterparties/counterpartyFields';
import { toDocumentFields, toDocumentPatch } from '../documentFields';
import { documentKeys } from '../documentKeys';
import { requisitesAppliedMessage } from '../documentMessages';
import type { OpenDocument } from './useOpenDocument';

export type DocumentEditor = ReturnType<typeof useDocumentEditor>;

/** The editor's form, and every action that writes to the open document. */
export function useDocumentEditor(
  { opened, editDocId }: OpenDocument,
  onTextChanged: (documentId: string) => void,
) {
  const id = editDocId ?? '';
  const opening = opened?.opening ?? 0;
  const queryKey = documentKeys.editor(editDocId, opening);
  const documentDetailQ = useQuery({
    queryKey,
    queryFn: () => getDocument(id),
    enabled: editDocId !== null,
    gcTime: 0,
  });
  const editForm = useRecordForm({
    key: String(opening),
    query: documentDetailQ,
    toFields: toDocumentFields,
    empty: toDocumentFields(opened?.document ?? {}),
  });

  const takeOver = useEffectEvent((content: string) => editForm.set({ content }));
  useEffect(() => {
    if (opened?.unsavedText !== undefined) takeOver(opened.unsavedText);
  }, [opened]);

  /** The editor shows what was written even if the refetch is slow or fails. */
  const write = async (patch: DocumentPatch) => {
    await updateDocument(id, patch);
    queryClient.setQueryData<Document>(queryKey, (shown) => shown && { ...shown, ...patch });
  };

  const refreshDocument = () =>
    invalidate('document', documentKeys.one(id), documentKeys.workflow(id));

  /** The backend has written a new text. The old one can't be edited or saved until that has loaded. */
  const reloadText = () => {
    editForm.reset(['content']);
    onTextChanged(id);
    void queryClient.resetQueries({ queryKey: documentKeys.one(id) });
    return refreshDocument();
  };

  const saveDocM = useAction(
    async () => {
      await editForm.submit(async (_, changes) => {
        // Read again, because the backend may have changed the text or the payload since.
        await write(toDocumentPatch(await getDocument(id), changes));
        if (changes.content !== undefined) onTextChanged(id);
      });
      notifyInfo('Сохранено');
      await refreshDocument();
    },
    { subject: id, errorText: 'Ошибка сохранения' },
  );

  const transitionDocM = useAction(
    async (status: DocumentStatus) => {
      await write({ status });
      editForm.reset(['status']);
      await refreshDocument();
    },
    { subject: id, errorText: 'Переход недоступен' },
  );

  const generateAiM = useAction(
    async () => {
      await generateAiDocumentContent(id);
      notifyInfo('Запрос к AI отправлен');
      await reloadText();
    },
    { subject: id, errorText: 'AI недоступен' },
  );

  const applyRequisitesM = useAction(
    async (counterparty: Counterparty) => {
      const source = toRequisitesSource(counterparty, editForm.getValues().legalEntityId);
      const result = await applyDocumentRequisites(id, source);
      notifyInfo(requisitesAppliedMessage(result?.pipeline ?? {}));
      void invalidate('counterparty');
      await reloadText();
    },
    { subject: id, errorText: 'Применение не удалось' },
  );

  const isRewriting = generateAiM.isPending || applyRequisitesM.isPending;
  return {
    documentDetailQ,
    editForm,
    saveDocM,
    transitionDocM,
    generateAiM,
    applyRequisitesM,
    isRewriting,
    hasUnsavedEdits: () => Object.keys(editForm.getChanges()).length > 0,
    hasUnsavedText: () => editForm.getChanges().content !== undefined,
    /** Two writes at once could undo each other, so they take turns. */
    isWriting: isRewriting || saveDocM.isPending || transitionDocM.isPending,
  };
}
