import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { listAccounts } from '../../api/money/accounts';
import { getMyOpenShift } from '../../api/money/cashShifts';
import { listCounterparties } from '../../api/money/counterparties';
import {
  deleteMoneyOperation,
  type MoneyOperation,
  type OperationType,
  updateMoneyOperation,
} from '../../api/money/operations';
import { systemAlert } from '../../components/systemAlert';
import { formatMoneyInput, parseMoneyInput } from '../../format/moneyInput';
import { asItems } from '../../lib/asItems';
import { useScreenInFront } from '../../navigation/useScreenInFront';
import { moneyKeys } from './moneyKeys';
import { useMoneyMutation } from './useMoneyMutation';
import type { useMoneyRights } from './useMoneyRights';

export const SHIFT_REFETCH_MS = 45_000;

type Correction = { id: string; amount: string; operationDate: string; comment: string };

/** Employees correct three fields, managers all but the type, which only chooses the articles. */
export type OperationEditForm =
  | (Correction & { mode: 'employee' })
  | (Correction & {
      mode: 'manager';
      opType: OperationType;
      itemId: string;
      accountId: string;
      counterpartyId: string;
      legalEntityId: string;
      projectId: string;
    });

/** Correcting and deleting operations, with the rights to do so. */
export function useOperationEditing({
  profile,
  isEmployee,
  canWriteFinance,
  canDeleteMoneyOp,
}: ReturnType<typeof useMoneyRights>) {
  const [editOp, setEditOp] = useState<OperationEditForm | null>(null);
  const inFront = useScreenInFront();
  const myShiftQ = useQuery({
    queryKey: moneyKeys.myCashShift,
    queryFn: getMyOpenShift,
    enabled: isEmployee,
    refetchInterval: inFront && SHIFT_REFETCH_MS,
  });

  const isManagerForm = editOp?.mode === 'manager';
  const editLegalEntityId = isManagerForm ? editOp.legalEntityId : '';
  const accountsForEditQ = useQuery({
    queryKey: moneyKeys.accountsForEdit,
    queryFn: () => listAccounts(),
    enabled: isManagerForm,
  });
  const counterpartiesForEditQ = useQuery({
    queryKey: moneyKeys.counterpartiesForEdit(editLegalEntityId),
    queryFn: () => listCounterparties(editLegalEntityId || undefined),
    enabled: isManagerForm,
  });

  const userId = profile?.user?.id;
  const shift = myShiftQ.data;
  const openShiftId = shift?.status === 'open' ? shift.id : undefined;
  const canEmployeeEditOp = (operation: MoneyOperation) =>
    isEmployee &&
    Boolean(userId && openShiftId) &&
    operation.userId === userId &&
    operation.cashShiftId === openShiftId;

  const updateOpM = useMoneyMutation({
    send: async (form: OperationEditForm) => {
      const amount = parseMoneyInput(form.amount);
      if (!(amount > 0)) throw new Error('Введите корректную сумму');
      const { operationDate, comment } = form;
      const patch = { amount, operationDate, comment: comment || null };
      if (form.mode === 'employee') return updateMoneyOperation(form.id, patch);
      return updateMoneyOperation(form.id, {
        ...patch,
        itemId: form.itemId,
        accountId: form.accountId,
        counterpartyId: form.counterpartyId || null,
        legalEntityId: form.legalEntityId || null,
        projectId: form.projectId.trim() || null,
      });
    },
    done: 'Операция сохранена',
    onDone: (_, saved) => setEditOp((open) => (open?.id === saved.id ? null : open)),
    refresh: ['operations', 'operationsPreview', 'balances', 'dashboardBalance'],
  });

  const deleteOpAiM = useMoneyMutation({
    send: (id: string) => deleteMoneyOperation(id),
    done: 'Операция удалена',
    onDone: (_, deleted) => setEditOp((open) => (open?.id === deleted ? null : open)),
    refresh: ['operations', 'operationsPreview', 'balances', 'dashboardBalance', 'itemDrilldown'],
  });

  // Stable, unlike the mutation: rows of long lists hold on to it.
  const { mutate: deleteOperation } = deleteOpAiM;

  const startEditOperation = (operation: MoneyOperation) => {
    const correction = {
      id: operation.id,
      amount: formatMoneyInput(String(operation.amount ?? '')),
      operationDate: operation.operationDate?.slice(0, 10) ?? '',
      comment: operation.comment ?? '',
    };
    if (canEmployeeEditOp(operation)) setEditOp({ ...correction, mode: 'employee' });
    else if (canDeleteMoneyOp) {
      setEditOp({
        ...correction,
        mode: 'manager',
        opType: operation.type === 'income' ? 'income' : 'expense',
        itemId: operation.itemId ?? '',
        accountId: operation.accountId ?? '',
        counterpartyId: operation.counterpartyId ?? '',
        legalEntityId: operation.legalEntityId ?? '',
        projectId: operation.projectId ?? '',
      });
    }
  };

  return {
    editOp,
    setEditOp,
    myShiftQ,
    accountsForEditQ,
    editAccountsList: asItems(accountsForEditQ.data),
    counterpartiesForEditQ,
    editCounterpartiesList: asItems(counterpartiesForEditQ.data),
    canEmployeeEditOp,
    canShowEditOperation: (operation: MoneyOperation) =>
      canWriteFinance && (canDeleteMoneyOp || canEmployeeEditOp(operation)),
    canDeleteOperation: (_operation: MoneyOperation) => canWriteFinance && canDeleteMoneyOp,
    startEditOperation,
    updateOpM,
    deleteOpAiM,
    requestDeleteOperation: ({ id, source }: MoneyOperation) =>
      systemAlert(
        'Подтверждение',
        source === 'ai'
          ? 'Удалить эту операцию (AI)?'
          : 'Удалить эту операцию? Действие необратимо.',
        [
          { text: 'Отмена', style: 'cancel' },
          { text: 'Удалить', style: 'destructive', onPress: () => deleteOperation(id) },
        ],
      ),
  };
}
