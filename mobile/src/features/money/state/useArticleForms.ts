import { createItem, deleteMoneyItem, updateMoneyItem } from '@/api/money/items';
import type { OperationType } from '@/api/money/operations';
import { invalidate } from '@/data/invalidate';
import { forgetSent, useDrafts } from '@/lib/drafts';
import { refresh } from '@/lib/queryClient';
import { useAction } from '@/lib/useAction';
import { notifyInfo } from '@/toast';
import { moneyKeys } from '../moneyQueries';

const NEW_ITEM: { name: string; type: OperationType } = { name: 'Статья 1', type: 'expense' };

/** No article is being renamed. */
const NOT_RENAMED = { id: '', name: '' };

/** Articles of income and expense: the new one, the one being renamed, and those that go. */
export function useArticleForms() {
  const newItem = useDrafts(NEW_ITEM);
  const renamedItem = useDrafts(NOT_RENAMED);

  const stopRenaming = () => renamedItem.setState(NOT_RENAMED);

  const createItemM = useAction(async () => {
    const sent = newItem.getState();
    await createItem(sent);
    notifyInfo('Статья создана');
    forgetSent(newItem, sent);
    await refresh(moneyKeys.items);
  });

  const updateItemM = useAction(async () => {
    const { id, name } = renamedItem.getState();
    await updateMoneyItem(id, { name: name.trim() });
    notifyInfo('Статья обновлена');
    if (renamedItem.getState().id === id) stopRenaming();
    await invalidate('article', moneyKeys.items);
  });

  const deleteItemAiM = useAction(async (id: string) => {
    await deleteMoneyItem(id);
    notifyInfo('Статья удалена');
    await invalidate('article', moneyKeys.items);
  });

  return {
    newItem,
    createItemM,
    renamedItem,
    stopRenaming,
    updateItemM,
    deleteItemAiM,
  };
}
