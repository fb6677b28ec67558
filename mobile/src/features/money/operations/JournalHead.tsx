import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { FailedState } from '@/components/lists/ListState';
import { SkeletonRows } from '@/components/lists/Skeleton';
import { formatDateRu, formatMoneyRuRub } from '@/format/moneyUtils';
import { space, tabular } from '@/theme/scale';
import type { MoneyScreenState } from '../useMoneyScreenState';

/** Above the registry's operations: what they come to, or why there are none. */
export function JournalHead({ s }: { s: MoneyScreenState }) {
  const { operationsQ, operationsListFiltered } = s;
  return (
    <View style={styles.head}>
      <View style={styles.title}>
        <AppText kind="cardTitle" accessibilityRole="header" style={styles.grow}>
          Журнал
        </AppText>
        {/* Up here, as the end of a year is thousands of operations away. */}
        {s.registryExpanded && (
          <Button
            variant="quiet"
            title="Свернуть список"
            onPress={() => s.setRegistryExpanded(false)}
          />
        )}
      </View>
      {operationsQ.data !== undefined ? (
        // The rows of the last filter stay while the next ones load, but their sums are not its.
        <View style={operationsQ.isPlaceholderData && styles.outdated}>
          <Totals operations={operationsListFiltered} period={[s.from, s.to]} />
        </View>
      ) : operationsQ.isError ? (
        <FailedState busy={operationsQ.isFetching} onRetry={operationsQ.refetch} />
      ) : (
        <SkeletonRows />
      )}
    </View>
  );
}

type TotalsProps = {
  operations: readonly { type: string; amount: number | string }[];
  period: [from: string, to: string];
};

function Totals({ operations, period: [from, to] }: TotalsProps) {
  const sumOf = (type: string) =>
    operations.reduce((sum, one) => (one.type === type ? sum + Number(one.amount) : sum), 0);
  const days = from === to ? formatDateRu(from) : `${formatDateRu(from)} — ${formatDateRu(to)}`;
  return (
    <AppText kind="caption" tone="textMuted" style={tabular}>
      {`${days}, операций: ${operations.length}\nПриходы ${formatMoneyRuRub(sumOf('income'))} · Расходы ${formatMoneyRuRub(sumOf('expense'))}`}
    </AppText>
  );
}

/** Below the newest operations, while there are more. */
export function JournalEnd({ s }: { s: MoneyScreenState }) {
  return (
    <View style={styles.end}>
      <Button
        variant="quiet"
        title={`Развернуть (${s.operationsListFiltered.length})`}
        onPress={() => s.setRegistryExpanded(true)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.xs },
  title: { flexDirection: 'row', alignItems: 'center' },
  grow: { flex: 1 },
  outdated: { opacity: 0 },
  end: { marginLeft: -space.s, marginVertical: -space.s },
});
