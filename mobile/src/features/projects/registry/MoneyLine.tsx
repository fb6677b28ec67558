import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import type { MoneyValue } from '@/format/formatMoneyNumber';
import { isPresent } from '../projectFigures';
import { roubles } from './registryFormat';

type MoneyLineProps = { total: MoneyValue; paid: MoneyValue; remaining: MoneyValue };

const Amount = ({ value }: { value: MoneyValue }) => (
  <AppText kind="strong">{isPresent(value) ? roubles(value) : '—'}</AppText>
);

export const MoneyLine = ({ total, paid, remaining }: MoneyLineProps) => (
  <Hint>
    Сумма:&nbsp;
    <Amount value={total} /> · Оплачено:&nbsp;
    <Amount value={paid} /> · Остаток:&nbsp;
    <Amount value={remaining} />
  </Hint>
);
