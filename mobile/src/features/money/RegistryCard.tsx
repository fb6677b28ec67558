import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import type { MoneyOperation } from '../../api/money/operations';
import { AppText } from '../../components/AppText';
import { formatDateRu, prettyType } from '../../format/moneyUtils';
import { AiBadge } from './AiBadge';
import { CashOrderActions } from './CashOrderActions';
import { useRowsRecord } from './MoneyRecords';
import { OperationAmount } from './OperationAmount';
import { OperationEditForm } from './OperationEditForm';
import { operationRow } from './operationRow';
import { RowAction, RowActions } from './RowActions';

/** One operation of the journal, with what the user may do with it. */
export function RegistryCard({ operation }: { operation: MoneyOperation }) {
  const s = useRowsRecord();
  const isCash = s.accountById.get(operation.accountId)?.type === 'cash';
  const mayEdit = s.canShowEditOperation(operation);
  const mayDelete = s.canDeleteOperation(operation);
  const isEdited = mayEdit && s.editedId === operation.id;
  return (
    <View style={operationRow.facts}>
      <View style={operationRow.line}>
        <AppText kind="caption" tone="textMuted">
          {formatDateRu(operation.operationDate)}
        </AppText>
        <OperationAmount operation={operation} />
      </View>
      <View style={operationRow.line}>
        <AppText kind="strong" numberOfLines={2} style={operationRow.grow}>
          {`${prettyType(operation.type)} · ${s.itemNameById.get(operation.itemId ?? '') ?? '—'}`}
        </AppText>
        {operation.source === 'ai' && <AiBadge />}
      </View>
      <AppText kind="second" tone="textSecondary" numberOfLines={1}>
        {`Контрагент: ${s.counterpartyNameById.get(operation.counterpartyId ?? '') ?? '—'}`}
      </AppText>
      <AppText kind="second" tone="textSecondary" numberOfLines={1}>
        {`Счёт: ${s.accountNameById.get(operation.accountId) ?? '—'}`}
      </AppText>
      {(isCash || mayEdit || mayDelete) && (
        <RowActions>
          {isCash && (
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
              title={s.canEmployeeEditOp(operation) ? 'Исправить (смена)' : 'Исправить'}
              onPress={() => s.startEditOperation(operation)}
            />
          )}
          {mayDelete && (
            <RowAction
              icon={Trash2}
              danger
              title="Удалить"
              onPress={() => s.requestDeleteOperation(operation)}
            />
          )}
        </RowActions>
      )}
      {isEdited && <OperationEditForm />}
    </View>
  );
}
