import { createDocument, deleteDocument, getDocument } from '@/api/documentsApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { notifyInfo } from '@/toast';
import { type CopySource, copyDocumentAsOnWeb } from '../copyDocumentAsOnWeb';
import { documentKeys } from '../documentKeys';

export type DocumentActions = ReturnType<typeof useDocumentActions>;

const refreshLists = () => invalidate('document', documentKeys.lists, documentKeys.searches);

/** What both the registry's rows and the editor do with a document. */
export function useDocumentActions(onDeleted: (documentId: string) => void) {
  const copyDocM = useAction(
    async (source: CopySource) => {
      await copyDocumentAsOnWeb(source, getDocument, createDocument);
      notifyInfo('Копия документа создана');
      await refreshLists();
    },
    { rowId: ({ id }) => id, errorText: 'Не удалось создать копию' },
  );

  const deleteDocM = useAction(
    async (documentId: string) => {
      await deleteDocument(documentId);
      notifyInfo('Удалено');
      onDeleted(documentId);
      await refreshLists();
    },
    { rowId: (id) => id, errorText: 'Ошибка удаления' },
  );

  return { copyDocM, deleteDocM };
}
