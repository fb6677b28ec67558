import FileText from 'lucide-react-native/icons/file-text';
import Share2 from 'lucide-react-native/icons/share-2';
import type { MoneyOperation, OperationType } from '../../api/money/operations';
import { RowAction } from './RowActions';

type CashOrderAction = (operationId: string, type: OperationType) => unknown;

type CashOrderActionsProps = {
  operation: MoneyOperation;
  /** The operation whose order is being fetched. */
  busyId: string | null;
  onOpen: CashOrderAction;
  onShare?: CashOrderAction;
};

/** The cash order of an operation: ПКО for money that came, РКО for money that went. */
export function CashOrderActions({ operation, busyId, onOpen, onShare }: CashOrderActionsProps) {
  const isBusy = busyId === operation.id;
  const type = operation.type === 'income' ? 'income' : 'expense';
  const name = type === 'income' ? 'ПКО' : 'РКО';
  return (
    <>
      <RowAction
        icon={FileText}
        title={isBusy ? '…' : name}
        disabled={isBusy}
        onPress={() => onOpen(operation.id, type)}
      />
      {onShare && (
        <RowAction
          icon={Share2}
          title="Поделиться"
          disabled={isBusy}
          onPress={() => onShare(operation.id, type)}
        />
      )}
    </>
  );
}
