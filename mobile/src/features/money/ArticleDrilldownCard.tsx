import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import type { MoneyOperation } from '../../api/money/operations';
import { AppText } from '../../components/AppText';
import { formatDateRu, prettyType } from '../../format/moneyUtils';
import { tabular } from '../../theme/scale';
import { AiBadge } from './AiBadge';
import { CashOrderActions } from './CashOrderActions';
import { useRowsRecord } from './MoneyRecords';
import { OperationAmount } from './OperationAmount';
import { operationRow } from './operationRow';
import { RowAction, RowActions } from './RowActions';

/** One operation of the article that the user looks into. */
export function ArticleDrilldownCard({ operation }: { operation: MoneyOperation }) {
  const s = useRowsRecord();
  const account = s.accountNameById.get(operation.accountId) ?? '—';
  const party = s.counterpartyNameById.get(operation.counterpartyId ?? '') ?? '—';
  const isCash = s.accountById.get(operation.accountId)?.type === 'cash';
  const mayEdit = s.canShowEditOperation(operation);
  const mayDelete = s.canDeleteOperation(operation);
  return (
    <View style={operationRow.facts}>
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
          {mayEdit && (
            <RowAction
              icon={Pencil}
              title="Изменить"
              onPress={() => {
                s.startEditOperation(operation);
                s.setDrilldownItemId('');
              }}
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
    </View>
  );
}
