import { StyleSheet } from 'react-native';
import type { MoneyOperation } from '@/api/money/operations';
import { AppText } from '@/components/display/AppText';
import { formatMoneyNumber } from '@/format/formatMoneyNumber';
import { tabular } from '@/theme/scale';

/** Right-aligned with tabular digits, so that amounts line up across rows. */
export function OperationAmount({ operation }: { operation: MoneyOperation }) {
  return (
    <AppText
      kind="strong"
      numberOfLines={1}
      tone={operation.type === 'income' ? 'successText' : 'text'}
      style={[tabular, styles.amount]}
    >
      {formatMoneyNumber(operation.amount)}
    </AppText>
  );
}

const styles = StyleSheet.create({
  amount: { flexGrow: 1, fontWeight: '700', fontSize: 16, textAlign: 'right' },
});
