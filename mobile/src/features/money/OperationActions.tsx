import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import type { MoneyOperation } from '../../api/money/operations';
import { CashOrderActions } from './CashOrderActions';
import { OperationEditForm } from './OperationEditForm';
import { RowAction, RowActions } from './RowActions';
import type { MoneyScreenState } from './useMoneyScreenState';

export type OperationCardProps = {
  s: MoneyScreenState;
  operation: MoneyOperation;
};

type OperationActionsProps = OperationCardProps & {
  editTitle?: string;
  /** Otherwise only operations on cash desks have one. */
  alwaysCashOrder?: boolean;
};

/** What the user may do with an operation, and the form that corrects it, wherever it is listed. */
export function OperationActions({
  s,
  operation,
  editTitle = 'Изменить',
  alwaysCashOrder,
}: OperationActionsProps) {
  const hasCashOrder = alwaysCashOrder || s.accountById.get(operation.accountId)?.type === 'cash';
  const mayEdit = s.canShowEditOperation(operation);
  const mayDelete = s.canDeleteOperation(operation);
  const editing = mayEdit && s.editOp?.id === operation.id ? s.editOp : null;
  if (!hasCashOrder && !mayEdit && !mayDelete) return null;
  return (
    <>
      <RowActions>
        {hasCashOrder && (
          <CashOrderActions
            operation={operation}
            busyId={s.cashOrderBusyId}
            onOpen={s.openCashOrderPdf}
            onShare={s.shareCashOrderPdf}
          />
        )}
        {mayEdit && !editing && (
          <RowAction
            icon={Pencil}
            title={editTitle}
            onPress={() => s.startEditOperation(operation)}
          />
        )}
        {mayDelete && (
          <RowAction
            icon={Trash2}
            danger
            title="Удалить"
            disabled={s.deleteOpAiM.isPending}
            onPress={() => s.requestDeleteOperation(operation)}
          />
        )}
      </RowActions>
      {editing && <OperationEditForm s={s} editing={editing} />}
    </>
  );
}
