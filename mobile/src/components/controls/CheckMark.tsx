import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** The mark of a row that can be ticked; the row itself is the checkbox. */
export function CheckMark({ checked, round }: { checked: boolean; round?: boolean }) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  return (
    <View style={[styles.mark, round && styles.round, checked && styles.checked]}>
      {checked && <Check size={14} color={colors.onBrand} strokeWidth={3} />}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  mark: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    borderWidth: 1.5,
    borderColor: colors.textMuted,
    backgroundColor: colors.surface,
  },
  round: { borderRadius: 11 },
  checked: { borderColor: colors.brand600, backgroundColor: colors.brand600 },
}));
