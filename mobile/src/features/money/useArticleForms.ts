import { useState } from 'react';
import { createItem, deleteMoneyItem, updateMoneyItem } from '../../api/money/items';
import type { OperationType } from '../../api/money/operations';
import { useMoneyMutation } from './useMoneyMutation';

const NEW_NAME = 'Статья 1';

/** Articles of income and expense: the new one, the one being renamed, and those that go. */
export function useArticleForms() {
  const [itemName, setItemName] = useState(NEW_NAME);
  const [itemType, setItemType] = useState<OperationType>('expense');
  const [renameItemDraft, setRenameItemDraft] = useState<{ id: string; name: string } | null>(null);

  const createItemM = useMoneyMutation({
    send: () => createItem({ name: itemName, type: itemType }),
    done: 'Статья создана',
    onDone: () => {
      setItemName(NEW_NAME);
      setItemType('expense');
    },
    refresh: ['incomeItems', 'expenseItems'],
  });

  const updateItemM = useMoneyMutation({
    send: ({ id, name }: { id: string; name: string }) => updateMoneyItem(id, { name }),
    done: 'Статья обновлена',
    onDone: (_, saved) => setRenameItemDraft((draft) => (draft?.id === saved.id ? null : draft)),
    refresh: ['items', 'operations', 'balances', 'dashboardBalance'],
  });

  const deleteItemAiM = useMoneyMutation({
    send: (id: string) => deleteMoneyItem(id),
    done: 'Статья удалена',
    refresh: ['items', 'operations', 'balances', 'dashboardBalance', 'itemDrilldown'],
  });

  return {
    itemName,
    setItemName,
    itemType,
    setItemType,
    createItemM,
    renameItemDraft,
    setRenameItemDraft,
    updateItemM,
    deleteItemAiM,
  };
}
