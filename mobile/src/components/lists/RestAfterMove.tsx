import { StyleSheet, View, type ViewProps } from 'react-native';
import { useHaveRowsMoved } from './useHaveRowsMoved';

/**
 * Around the controls of a row that act at once: they take no tap for a moment after rows have moved,
 * which a finger had aimed at the neighbour. They aren't disabled, because that would flicker.
 */
export function RestAfterMove({ style, ...view }: ViewProps) {
  const haveMoved = useHaveRowsMoved();
  return <View {...view} style={[style, haveMoved && styles.resting]} />;
}

const styles = StyleSheet.create({ resting: { pointerEvents: 'none' } });
