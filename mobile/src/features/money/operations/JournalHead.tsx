import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ListState } from '@/components/lists/ListState';
import { dotted } from '@/format/dotted';
import { prettyType } from '@/format/moneyUtils';
import { periodLabelOf } from '@/format/periodLabelOf';
import { space } from '@/theme/scale';
import type { MoneyDirectories } from '../state/useMoneyDirectories';
import type { MoneyPeriod } from '../state/useMoneyFilters';
import type { MoneyOperations } from '../state/useMoneyOperations';
import { FilterRuns } from './FilterRuns';
import { NamesFailed } from './NamesFailed';

type JournalProps = { s: MoneyDirectories & MoneyOperations };
type JournalHeadProps = { s: JournalProps['s'] & MoneyPeriod };

/** The journal's title, with the loading or failed state of its operations. */
export function JournalHead({ s }: JournalHeadProps) {
  // Only the accounts tell cash operations from bank ones.
  const query =
    s.operationsAccountScope === 'all' || s.accountsQ.data ? s.operationsQ : s.accountsQ;
  return (
    <View style={styles.head}>
      <View style={styles.title}>
        <AppText kind="cardTitle" accessibilityRole="header" style={styles.grow}>
          Журнал
        </AppText>
        <FilterRuns query={s.operationsQ} />
        {/* The button is at the top because an expanded list can have thousands of rows. */}
        {s.registryExpanded && (
          <View style={styles.collapse}>
            <Button
              variant="quiet"
              title="Свернуть список"
              onPress={() => s.setRegistryExpanded(false)}
            />
          </View>
        )}
      </View>
      {/* An operation that the filter leaves out would be booked once more. */}
      <AppText kind="caption" tone="textMuted">
        {dotted(
          `Операции за ${periodLabelOf(s)}`,
          s.opTypeFilter && prettyType(s.opTypeFilter),
          s.operationsAccountScope !== 'all' && prettyType(s.operationsAccountScope),
        )}
      </AppText>
      <ListState query={query}>
        {s.operationsListFiltered.length > 0 && <NamesFailed s={s} />}
      </ListState>
    </View>
  );
}

/** Below the newest operations, while there are more. */
export function JournalEnd({ s }: JournalProps) {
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
  collapse: { marginRight: -space.s, marginVertical: -space.s },
  end: { marginLeft: -space.s, marginVertical: -space.s },
});
