import { StyleSheet } from 'react-native';
import { space } from '@/theme/scale';

/** Styles shared by the rows of operations. */
export const operationRow = StyleSheet.create({
  facts: { gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  grow: { flex: 1 },
});
