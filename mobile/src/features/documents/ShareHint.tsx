import { StyleSheet, Text } from 'react-native';
import { radius, space, type } from '@/theme/scale';

/** Confirms a copied link or an attached file, in the same green in both themes. */
export function ShareHint({ text }: { text: string }) {
  return (
    <Text accessibilityLiveRegion="polite" style={styles.hint}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  hint: {
    ...type.second,
    padding: space.m,
    borderRadius: radius.field,
    color: '#166534',
    backgroundColor: '#ecfdf5',
  },
});
