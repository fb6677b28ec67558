import {
  createItem,
  deleteMoneyItem,
  listItems,
  type MoneyItem,
  type NewMoneyItem,
  updateMoneyItem,
} from '@/api/money/items';
import { cacheNew, cacheRecord } from '@/data/cacheRecord';
import { leaveForm, typedIn } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useOpenForm } from '@/data/useOpenForm';
import { useRecordForm } from '@/data/useRecordForm';
import { asItems } from '@/lib/asItems';
import { notifyInfo } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { moneyQueries } from '../moneyQueries';
import { closeIfGone } from './closeIfGone';
import type { MoneyDirectories } from './useMoneyDirectories';

export type ArticleForms = ReturnType<typeof useArticleForms>;

const NEW_ITEM: NewMoneyItem = { name: 'Статья 1', type: 'expense' };

const REFUSALS = { name: 'название статьи' };

export async function createArticle(article: NewMoneyItem) {
  const { id } = await createItem(article);
  cacheNew(moneyQueries.items(article.type).queryKey, { ...article, id });
  notifyInfo('Статья создана');
  return id;
}

/** Creating, renaming and deleting income and expense articles. */
export function useArticleForms({ itemsOf, itemsQOf }: MoneyDirectories) {
  const newItem = useRecordForm({ record: ['article'], empty: NEW_ITEM });
  const { opened, open, close, closeSaved } = useOpenForm<MoneyItem>();
  const renamedItemId = opened?.id ?? '';
  const type = opened?.type === 'income' ? 'income' : 'expense';
  const record = ['article', renamedItemId] as const;
  const renamedItem = useRecordForm({
    record,
    query: {
      data: itemsOf[type].find(({ id }) => id === renamedItemId),
      dataUpdatedAt: itemsQOf[type].dataUpdatedAt,
    },
    toFields: ({ name }) => ({ name: name ?? '' }),
    empty: { name: '' },
    refusals: REFUSALS,
  });

  useAskOnBack(typedIn(newItem, ({ name }) => [name]));
  useAskOnBack(renamedItem);

  const createItemM = useAction(() => newItem.submit(createArticle), { record: ['article'] });

  const updateItemM = useAction(
    async () => {
      await renamedItem.saveChanges(
        ({ name }) => ({ name: name.trim() }),
        (changes) => updateMoneyItem(renamedItemId, changes).catch(closeIfGone(closeSaved)),
        {
          check: async () => asItems(await listItems(type)).find(({ id }) => id === renamedItemId),
        },
      );
      notifyInfo('Статья обновлена');
      closeSaved(renamedItem);
    },
    { record },
  );

  const deleteItemAiM = useAction(
    async (id: string) => {
      await deleteMoneyItem(id);
      cacheRecord(['article', id], null);
      if (id === renamedItemId) {
        renamedItem.reset();
        closeSaved(renamedItem);
      }
      notifyInfo('Статья удалена');
    },
    { record: (id) => ['article', id] },
  );

  return {
    newItem,
    createItemM,
    renamedItemId,
    startRenameItem: (item: MoneyItem) => leaveForm(renamedItem, () => open(item)),
    stopRenameItem: close,
    renamedItem,
    updateItemM,
    deleteItemAiM,
  };
}
