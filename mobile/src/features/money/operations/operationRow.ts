import { StyleSheet } from 'react-native';
import { space } from '@/theme/scale';

/** How operations are set in lists. */
export const operationRow = StyleSheet.create({
  facts: { gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  grow: { flex: 1 },
});
