import { View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { accountName } from '@/format/accountNames';
import { formatDateRu, prettyType } from '@/format/moneyUtils';
import { tabular } from '@/theme/scale';
import { AiBadge } from '../AiBadge';
import { OperationActions } from '../operations/OperationActions';
import { OperationAmount } from '../operations/OperationAmount';
import { type OperationRowProps, operationRow } from '../operations/operationRow';

/** One operation in an article's drill-down. */
export function ArticleDrilldownCard({ item: operation, ...s }: OperationRowProps) {
  const account = accountName(s.accountById.get(operation.accountId));
  const party = s.counterpartyNameById.get(operation.counterpartyId ?? '') ?? '—';
  return (
    <>
      <View style={operationRow.line}>
        <AppText style={tabular}>
          {`${formatDateRu(operation.operationDate)} · ${prettyType(operation.type)}`}
        </AppText>
        {operation.source === 'ai' && <AiBadge />}
        <OperationAmount operation={operation} />
      </View>
      <AppText kind="second" tone="textSecondary" numberOfLines={2}>
        {`Счёт: ${account} · Контрагент: ${party}`}
      </AppText>
      <OperationActions s={s} operation={operation} />
    </>
  );
}
