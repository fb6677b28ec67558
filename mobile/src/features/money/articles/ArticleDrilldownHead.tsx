import X from 'lucide-react-native/icons/x';
import { StyleSheet, View } from 'react-native';
import { IconButton } from '@/components/controls/IconButton';
import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import { ListState } from '@/components/lists/ListState';
import { space } from '@/theme/scale';
import { FilterRuns } from '../operations/FilterRuns';
import { NamesFailed } from '../operations/NamesFailed';
import type { MoneyDirectories } from '../state/useMoneyDirectories';
import type { MoneyPeriod } from '../state/useMoneyFilters';
import type { MoneyOperations } from '../state/useMoneyOperations';

type HeadProps = { s: MoneyPeriod & MoneyDirectories & MoneyOperations };

/** The drill-down's title, with the article and the period. */
export function ArticleDrilldownHead({ s }: HeadProps) {
  const name = s.itemNameById.get(s.drilldownItemId) ?? 'Статья';
  return (
    <View style={styles.head}>
      <View style={styles.title}>
        <View style={styles.texts}>
          <AppText kind="cardTitle" accessibilityRole="header">
            Детализация по статье
          </AppText>
          <Hint>{`${name} • ${s.from} — ${s.to}`}</Hint>
        </View>
        <FilterRuns query={s.drilldownItemOperationsQ} />
        <IconButton icon={X} label="Закрыть детализацию" onPress={() => s.setDrilldownItemId('')} />
      </View>
      <ListState
        query={s.drilldownItemOperationsQ}
        isEmpty={s.drilldownItemOperations.length === 0}
        emptyText="За период операций нет."
      >
        <NamesFailed s={s} />
      </ListState>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.s },
  title: { flexDirection: 'row', alignItems: 'flex-start', marginRight: -space.s },
  texts: { flex: 1 },
});
