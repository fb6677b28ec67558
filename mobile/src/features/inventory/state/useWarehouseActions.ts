import {
  archiveWarehouse,
  createWarehouse,
  deleteWarehouse,
  unarchiveWarehouse,
  updateWarehouse,
} from '@/api/inventory/stock';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { notifySuccess } from '@/toast';
import { refusalOr } from '../apiErrMsg';
import { inventoryKeys } from '../inventoryKeys';
import { patchCachedRow } from '../inventoryQueries';
import { NO_ROW_TEXTS } from '../RowTextField';

type WarehousePatch = { id: string; name?: string; isDefault?: boolean };

function finish(message: string) {
  notifySuccess(message);
  return refresh(inventoryKeys.warehouses);
}

const useRowAction = (send: (id: string) => Promise<unknown>, message: string, fallback: string) =>
  useAction((id: string) => send(id).then(() => finish(message)), {
    rowId: (id) => id,
    errorText: refusalOr(fallback),
  });

export type WarehouseActions = ReturnType<typeof useWarehouseActions>;

export function useWarehouseActions() {
  const newForm = useRecordForm({ empty: { code: '', name: '', isDefault: false } });
  const names = useRecordForm({ empty: NO_ROW_TEXTS });

  const createM = useAction(
    async () => {
      await newForm.submit(({ code, name, isDefault }) =>
        createWarehouse({ code: code.trim(), name: name.trim(), isDefault }),
      );
      await finish('Склад создан');
    },
    { errorText: refusalOr('Не удалось создать склад') },
  );
  const updateM = useAction(
    async (patch: WarehousePatch) => {
      const save = async () => {
        await updateWarehouse(patch.id, patch);
        patchCachedRow(inventoryKeys.warehouses, patch.id, patch);
      };
      await names.submit(save, { clear: patch.name === undefined ? [] : [patch.id] });
      await finish('Склад обновлён');
    },
    { rowId: ({ id }) => id, errorText: refusalOr('Не удалось обновить склад') },
  );
  const archiveM = useRowAction(
    archiveWarehouse,
    'Склад архивирован',
    'Не удалось архивировать склад',
  );
  const unarchiveM = useRowAction(
    unarchiveWarehouse,
    'Склад восстановлен',
    'Не удалось восстановить склад',
  );
  const deleteM = useRowAction(deleteWarehouse, 'Склад удалён', 'Не удалось удалить склад');

  const busy = updateM.isPending || archiveM.isPending || deleteM.isPending;
  return { newForm, names, createM, updateM, archiveM, unarchiveM, deleteM, busy };
}
