import { StyleSheet, View, type ViewProps } from 'react-native';
import { useHaveRowsMoved } from './useHaveRowsMoved';

/**
 * The style of a row, which takes no tap for a moment after rows have moved: a finger had aimed at the
 * neighbour. Its controls aren't disabled, because that would flicker.
 */
export const useRestAfterMove = (matters = true) => useHaveRowsMoved(matters) && styles.resting;

/** The same around a row, or its controls, where no list component does it. */
export function RestAfterMove({ style, ...view }: ViewProps) {
  return <View {...view} style={[style, useRestAfterMove()]} />;
}

const styles = StyleSheet.create({ resting: { pointerEvents: 'none' } });
