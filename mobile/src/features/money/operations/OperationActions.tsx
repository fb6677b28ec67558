import FileText from 'lucide-react-native/icons/file-text';
import Pencil from 'lucide-react-native/icons/pencil';
import Share2 from 'lucide-react-native/icons/share-2';
import Trash2 from 'lucide-react-native/icons/trash-2';
import type { MoneyOperation } from '@/api/money/operations';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { useRoomForIcons } from '@/components/controls/useRoomForIcons';
import { useIsChanging } from '@/data/writes';
import type { OperationRowState } from './operationRow';

type OperationCardProps = {
  s: OperationRowState;
  operation: MoneyOperation;
};

type OperationActionsProps = OperationCardProps & {
  editTitle?: string;
  /** Otherwise only operations on cash desks have one. */
  alwaysCashOrder?: boolean;
};

/** The cash order of an operation: ПКО for money that came, РКО for money that went. */
function CashOrderActions({ s, operation: { id, type } }: OperationCardProps) {
  const hasIcons = useRoomForIcons();
  const isFetching = useIsChanging(['download', 'operation', id]);
  const isIncome = type === 'income';
  const open = () => s.openCashOrder({ id, type: isIncome ? 'income' : 'expense' });
  return (
    <>
      <RowAction
        icon={hasIcons ? FileText : undefined}
        title={isFetching ? '…' : isIncome ? 'ПКО' : 'РКО'}
        disabled={isFetching}
        onPress={open}
      />
      {/* The preview is where a file is shared from. */}
      <RowAction
        icon={hasIcons ? Share2 : undefined}
        title="Поделиться"
        disabled={isFetching}
        onPress={open}
      />
    </>
  );
}

/** What the user may do with an operation, and the form that corrects it, wherever it is listed. */
export function OperationActions({
  s,
  operation,
  editTitle = 'Изменить',
  alwaysCashOrder,
}: OperationActionsProps) {
  const hasIcons = useRoomForIcons();
  const hasCashOrder = alwaysCashOrder || s.accountById.get(operation.accountId)?.type === 'cash';
  const isChanging = useIsChanging(['operation', operation.id]);
  const mayEdit = s.canShowEditOperation(operation);
  const isEditing = mayEdit && s.edited?.id === operation.id;
  if (!hasCashOrder && !mayEdit && !s.canManageMoney) return null;
  return (
    <>
      <RowActions>
        {hasCashOrder && <CashOrderActions s={s} operation={operation} />}
        {mayEdit && (
          // It keeps its place while the form is open, or "Удалить" would slide under the finger.
          <RowAction
            icon={hasIcons ? Pencil : undefined}
            title={editTitle}
            disabled={isEditing}
            onPress={() => s.startEditOperation(operation, s.place)}
          />
        )}
        {s.canManageMoney && (
          <RowAction
            icon={hasIcons ? Trash2 : undefined}
            danger
            title="Удалить"
            disabled={isChanging}
            onPress={() => s.requestDeleteOperation(operation)}
          />
        )}
      </RowActions>
      {isEditing && s.edited?.form}
    </>
  );
}
