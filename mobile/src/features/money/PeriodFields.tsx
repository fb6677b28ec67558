import { StyleSheet, View } from 'react-native';
import { MobileDateField } from '@/components/dateTimeFields';
import { space } from '@/theme/scale';
import type { MoneyScreenState } from './useMoneyScreenState';

type PeriodFieldsProps = {
  s: Pick<MoneyScreenState, 'from' | 'setFrom' | 'to' | 'setTo'>;
  /** Shows labels above the fields in place of placeholders. */
  labelled?: boolean;
};

/** The first and the last day that the page shows. */
export function PeriodFields({ s, labelled }: PeriodFieldsProps) {
  const named = (name: string) => (labelled ? { label: name } : { placeholder: name });
  return (
    <View style={styles.dates}>
      <View style={styles.date}>
        <MobileDateField {...named('С даты')} value={s.from} onChange={s.setFrom} />
      </View>
      <View style={styles.date}>
        <MobileDateField {...named('По дату')} value={s.to} onChange={s.setTo} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  dates: { flexDirection: 'row', gap: space.s },
  date: { flex: 1 },
});
