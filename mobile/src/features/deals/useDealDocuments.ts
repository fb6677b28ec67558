import {
  aiRebuildDealDocument,
  deleteDealDocument,
  generateDealDocument,
  listDealDocuments,
  refreshDealDocuments,
} from '@/api/money/deals';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { notifyInfo } from '@/toast';
import { sortLinksNewestFirst } from './dealDocumentLinks';

/** The documents of the unfolded deal; `dealId` is empty while none is. */
export function useDealDocuments(dealId: string, isShown: boolean) {
  const queryKey = ['moneyDealDocuments', dealId];
  const links = useList(
    { queryKey, queryFn: () => listDealDocuments(dealId) },
    isShown && dealId !== '',
  );

  const finish = (message: string) => () => {
    notifyInfo(message);
    return invalidate('document', queryKey);
  };

  const generateDealDocumentM = useAction(
    () =>
      generateDealDocument(dealId, { stage: 'contract' }).then(finish('Документ по сделке создан')),
    { subject: dealId, errorText: 'Генерация не удалась' },
  );
  const refreshDealDocumentsM = useAction(
    () => refreshDealDocuments(dealId).then(finish('Документы сделки обновлены')),
    { subject: dealId, errorText: 'Обновление не удалось' },
  );
  const aiRebuildDealDocumentM = useAction(
    (documentId: string) =>
      aiRebuildDealDocument(dealId, documentId).then(finish('Запрошена AI-пересборка')),
    { subject: dealId, rowId: (id) => id, errorText: 'AI-пересборка недоступна' },
  );
  const deleteDealDocumentM = useAction(
    (linkId: string) =>
      deleteDealDocument(dealId, linkId).then(finish('Документ удалён из сделки')),
    { subject: dealId, rowId: (id) => id },
  );

  return {
    dealDocuments: { items: sortLinksNewestFirst(links.items), query: links.query },
    generateDealDocumentM,
    refreshDealDocumentsM,
    aiRebuildDealDocumentM,
    deleteDealDocumentM,
  };
}
