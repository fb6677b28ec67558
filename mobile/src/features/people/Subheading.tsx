import { StyleSheet } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** Begins a further part of a card, under a line. */
export function Subheading({ text }: { text: string }) {
  const styles = stylesOf(useAppTheme().colors);
  return (
    <AppText kind="strong" accessibilityRole="header" style={styles.heading}>
      {text}
    </AppText>
  );
}

const stylesOf = themedStyles((colors) => ({
  heading: {
    marginTop: space.xs,
    paddingTop: space.l,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.borderStrong,
  },
}));
