import { useRef } from 'react';
import { StyleSheet, Switch } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';
import { DOUBLE_TAP_MS } from './Pressable';

type ToggleProps = {
  label: string;
  value: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
};

/** The system's switch, without a text. */
export function Toggle({ label, value, onChange, disabled }: ToggleProps) {
  const { colors } = useAppTheme();
  const turnedAt = useRef(0);
  const turn = (next: boolean) => {
    // The second half of a double tap would turn it back.
    if (Date.now() - turnedAt.current < DOUBLE_TAP_MS) return;
    turnedAt.current = Date.now();
    onChange(next);
  };
  return (
    <Switch
      accessibilityLabel={label}
      value={value}
      disabled={disabled}
      onValueChange={turn}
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
