import { createProductGroup, deleteProductGroup } from '@/api/inventory/stock';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { notifySuccess } from '@/toast';
import { refusalOr } from '../apiErrMsg';
import { inventoryKeys } from '../inventoryKeys';

export type GroupActions = ReturnType<typeof useGroupActions>;

export function useGroupActions(warehouseId: string) {
  const newForm = useRecordForm({ empty: { name: '' } });
  const createM = useAction(
    async () => {
      await newForm.submit(({ name }) =>
        createProductGroup({ warehouseId, name: name.trim(), kind: 'mixed' }),
      );
      notifySuccess('Группа создана');
      await refresh(inventoryKeys.groups);
    },
    { errorText: refusalOr('Не удалось создать группу') },
  );
  const deleteM = useAction(
    async (id: string) => {
      await deleteProductGroup(id);
      notifySuccess('Группа удалена');
      // Products that still named the deleted group would vanish from the catalog.
      await refresh(inventoryKeys.groups, inventoryKeys.products);
    },
    { rowId: (id) => id, errorText: refusalOr('Не удалось удалить группу') },
  );
  return { newForm, createM, deleteM };
}
