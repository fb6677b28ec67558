import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';
import { fieldBox } from './fieldBox';

/** Names chips or segments as the label above a field names the field. */
export function Labelled({ label, children }: { label: string; children: ReactNode }) {
  const { colors } = useAppTheme();
  return (
    <View>
      <Text style={fieldBox(colors).label}>{label}</Text>
      {children}
    </View>
  );
}
