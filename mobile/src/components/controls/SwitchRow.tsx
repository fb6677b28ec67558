import { Pressable, StyleSheet, Switch, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { control, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';

type SwitchRowProps = {
  title: string;
  value: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
};

/** A switch with a label that is pressable too. */
export function SwitchRow({ title, value, onChange, disabled }: SwitchRowProps) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.row}>
      {/* Beside the switch, not around it: a tap on the switch would reach both and toggle twice. */}
      <Pressable
        accessible={false}
        tabIndex={-1}
        disabled={disabled}
        onPress={() => onChange(!value)}
        style={styles.title}
      >
        <AppText kind="second" tone={disabled ? 'textMuted' : 'text'}>
          {title}
        </AppText>
      </Pressable>
      <Switch
        accessibilityLabel={title}
        value={value}
        disabled={disabled}
        onValueChange={onChange}
        trackColor={{ false: colors.borderStrong, true: colors.brand500 }}
        thumbColor="#ffffff"
        style={disabled && styles.disabled}
        {...webThumb}
      />
    </View>
  );
}

// In a browser the switch has a colour of its own for the thumb of a switch that is on.
export const webThumb = { activeThumbColor: '#ffffff' } as object;

const styles = StyleSheet.create({
  row: { minHeight: control.small, flexDirection: 'row', alignItems: 'center', gap: space.m },
  title: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
  disabled: { opacity: 0.5 },
});
