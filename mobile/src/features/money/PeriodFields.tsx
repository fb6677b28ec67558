import { MobileDateField } from '@/components/dateTimeFields';
import { SideBySide } from '@/components/layout/SideBySide';
import type { MoneyPeriod } from './state/useMoneyFilters';

type PeriodFieldsProps = {
  s: MoneyPeriod;
  /** Shows labels above the fields in place of placeholders. */
  labelled?: boolean;
};

/** The first and the last day that the page shows. */
export function PeriodFields({ s, labelled }: PeriodFieldsProps) {
  const named = (name: string) => (labelled ? { label: name } : { placeholder: name });
  return (
    <SideBySide>
      <MobileDateField {...named('С даты')} value={s.from} onChange={s.setFrom} />
      <MobileDateField {...named('По дату')} value={s.to} onChange={s.setTo} />
    </SideBySide>
  );
}
