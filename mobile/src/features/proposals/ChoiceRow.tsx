import { Pressable, StyleSheet } from 'react-native';
import { CheckMark } from '@/components/controls/CheckMark';
import { AppText } from '@/components/display/AppText';
import { control, space } from '@/theme/scale';

type ChoiceRowProps = {
  kind: 'checkbox' | 'radio';
  label: string;
  checked: boolean;
  disabled?: boolean;
  onPress: () => void;
};

export function ChoiceRow({ kind, label, checked, disabled, onPress }: ChoiceRowProps) {
  return (
    <Pressable
      accessibilityRole={kind}
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      style={styles.row}
    >
      <CheckMark checked={checked} round={kind === 'radio'} />
      <AppText style={styles.label}>{label}</AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: control.small, flexDirection: 'row', alignItems: 'center', gap: space.m },
  label: { flex: 1, paddingVertical: space.xs },
});
