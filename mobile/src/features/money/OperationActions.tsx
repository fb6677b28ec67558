import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import type { MoneyOperation } from '../../api/money/operations';
import { CashOrderActions } from './CashOrderActions';
import { useRowsRecord } from './MoneyRecords';
import { OperationEditForm } from './OperationEditForm';
import { RowAction, RowActions } from './RowActions';

type OperationActionsProps = {
  operation: MoneyOperation;
  editTitle?: string;
  /** Otherwise only operations on cash desks have one. */
  alwaysCashOrder?: boolean;
};

/** What the user may do with an operation, and the form that corrects it, wherever it is listed. */
export function OperationActions({
  operation,
  editTitle = 'Изменить',
  alwaysCashOrder,
}: OperationActionsProps) {
  const s = useRowsRecord();
  const hasCashOrder = alwaysCashOrder || s.accountById.get(operation.accountId)?.type === 'cash';
  const mayEdit = s.canShowEditOperation(operation);
  const mayDelete = s.canDeleteOperation(operation);
  const isEdited = mayEdit && s.editedId === operation.id;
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
        {mayEdit && !isEdited && (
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
            disabled={s.isDeletingOperation}
            onPress={() => s.requestDeleteOperation(operation)}
          />
        )}
      </RowActions>
      {isEdited && <OperationEditForm />}
    </>
  );
}
