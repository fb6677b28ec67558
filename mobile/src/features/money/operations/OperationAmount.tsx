import { StyleSheet } from 'react-native';
import type { MoneyOperation } from '@/api/money/operations';
import { AppText } from '@/components/display/AppText';
import { formatMoneyNumber } from '@/format/formatMoneyNumber';
import { tabular } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { incomeColor } from '../incomeColor';

/** Right-aligned with tabular digits, so that amounts line up across rows. */
export function OperationAmount({ operation }: { operation: MoneyOperation }) {
  const { isDark } = useAppTheme();
  return (
    <AppText
      kind="strong"
      numberOfLines={1}
      style={[
        tabular,
        styles.amount,
        operation.type === 'income' && { color: incomeColor(isDark) },
      ]}
    >
      {formatMoneyNumber(operation.amount)}
    </AppText>
  );
}

const styles = StyleSheet.create({
  amount: { flexGrow: 1, fontWeight: '700', fontSize: 16, textAlign: 'right' },
});
