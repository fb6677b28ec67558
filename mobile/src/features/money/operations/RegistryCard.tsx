import { View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { accountName } from '@/format/accountNames';
import { formatDateRu, prettyType } from '@/format/moneyUtils';
import { AiBadge } from '../AiBadge';
import { OperationActions } from './OperationActions';
import { OperationAmount } from './OperationAmount';
import { type OperationRowProps, operationRow } from './operationRow';

/** One operation of the journal, with what the user may do with it. */
export function RegistryCard({ item: operation, ...s }: OperationRowProps) {
  return (
    <>
      <View style={operationRow.line}>
        <AppText kind="caption" tone="textMuted">
          {formatDateRu(operation.operationDate)}
        </AppText>
        {operation.source === 'ai' && <AiBadge />}
        <OperationAmount operation={operation} />
      </View>
      <AppText kind="strong" numberOfLines={2}>
        {`${prettyType(operation.type)} · ${s.itemNameById.get(operation.itemId ?? '') ?? '—'}`}
      </AppText>
      <AppText kind="second" tone="textSecondary">
        {`Контрагент: ${s.counterpartyNameById.get(operation.counterpartyId ?? '') ?? '—'}`}
      </AppText>
      <AppText kind="second" tone="textSecondary">
        {`Счёт: ${accountName(s.accountById.get(operation.accountId))}`}
      </AppText>
      <OperationActions
        s={s}
        operation={operation}
        editTitle={s.canEmployeeEditOp(operation) ? 'Исправить (смена)' : 'Исправить'}
      />
    </>
  );
}
