import { StyleSheet, View } from 'react-native';
import { Chip, ChipRow } from '@/components/controls/Chips';
import { Labelled } from '@/components/fields/Labelled';
import { labelOptions, namedOptions } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { Card } from '@/components/layout/Card';
import { space } from '@/theme/scale';
import { moneyPeriodOf } from './moneyPeriodOf';
import { PeriodFields } from './PeriodFields';
import type { MoneyLegalEntity, MoneyPeriod } from './state/useMoneyFilters';
import type { MoneyRights } from './state/useMoneyRights';

const TYPES = labelOptions({ '': 'Все типы', income: 'Приход', expense: 'Расход' });

type PanelProps = { s: MoneyRights & MoneyPeriod & MoneyLegalEntity };

/** The period, operation type and legal entity that all blocks of the page are filtered by. */
export function MoneyFilterPanel({ s }: PanelProps) {
  const presets = [
    { preset: 'today', title: 'Сегодня', apply: s.applyMoneyPresetToday },
    { preset: 'week', title: 'Неделя', apply: s.applyMoneyPresetWeek },
    { preset: 'month', title: 'Месяц', apply: s.applyMoneyPresetMonth },
    { preset: 'year', title: 'Год', apply: s.applyMoneyPresetYear },
  ] as const;
  // On the first of January the year is today: only the first that fits is marked.
  const current = presets.find(({ preset }) => {
    const { from, to } = moneyPeriodOf(preset);
    return from === s.from && to === s.to;
  });
  return (
    <Card label="Фильтр">
      <View style={styles.chips}>
        {presets.map(({ preset, title, apply }) => (
          <Chip key={preset} title={title} selected={preset === current?.preset} onPress={apply} />
        ))}
        <Chip
          title="Период"
          selected={s.showDateFields}
          onPress={() => s.setShowDateFields((shown) => !shown)}
        />
      </View>
      {s.showDateFields && <PeriodFields s={s} labelled />}
      <Labelled label="Операции">
        <ChipRow options={TYPES} value={s.opTypeFilter} onChange={s.setOpTypeFilter} />
      </Labelled>
      {s.isOwnerOrAdmin && (
        <SelectField
          caption="Юр. лицо"
          value={s.legalEntityId}
          display={s.legalEntityId && !s.legalEntitiesQ.data ? '' : s.selectedFilterLegalLabel}
          query={s.legalEntitiesQ}
          options={[{ id: '', label: 'Все юрлица' }, ...namedOptions(s.legalEntities)]}
          onSelect={s.setLegalEntityFilter}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
});
