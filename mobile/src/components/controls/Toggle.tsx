import { StyleSheet, Switch } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';

type ToggleProps = {
  label: string;
  value: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
};

/** The system's switch, without a text. */
export function Toggle({ label, value, onChange, disabled }: ToggleProps) {
  const { colors } = useAppTheme();
  return (
    <Switch
      accessibilityLabel={label}
      value={value}
      disabled={disabled}
      onValueChange={onChange}
      trackColor={{ false: colors.borderStrong, true: colors.brand500 }}
      thumbColor="#ffffff"
      style={disabled && styles.disabled}
      {...WEB_THUMB}
    />
  );
}

// In a browser the switch has a colour of its own for the thumb of a switch that is on.
const WEB_THUMB = { activeThumbColor: '#ffffff' } as object;

const styles = StyleSheet.create({ disabled: { opacity: 0.5 } });
