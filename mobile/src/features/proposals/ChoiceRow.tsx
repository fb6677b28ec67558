import { StyleSheet } from 'react-native';
import { CheckBox } from '@/components/controls/CheckBox';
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

export function ChoiceRow({ label, ...choice }: ChoiceRowProps) {
  return (
    <CheckBox {...choice} style={styles.row}>
      <CheckMark checked={choice.checked} round={choice.kind === 'radio'} />
      <AppText style={styles.label}>{label}</AppText>
    </CheckBox>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: control.small, flexDirection: 'row', alignItems: 'center', gap: space.m },
  label: { flex: 1, paddingVertical: space.xs },
});
