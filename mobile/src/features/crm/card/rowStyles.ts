import { StyleSheet } from 'react-native';
import { space } from '@/theme/scale';

export const rowStyles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  grow: { flex: 1, gap: 2 },
});
