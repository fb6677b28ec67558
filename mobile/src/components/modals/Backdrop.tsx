import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

type BackdropProps = { onPress: () => void; style?: StyleProp<ViewStyle> };

/**
 * The dimmed ground around a sheet or dialog. It is there for eyes and fingers: a screen reader
 * closes a window by its cross or the system's back, and would only read "close" twice.
 */
export const Backdrop = ({ onPress, style }: BackdropProps) => (
  <Pressable aria-hidden tabIndex={-1} onPress={onPress} style={[styles.ground, style]} />
);

const styles = StyleSheet.create({
  ground: { position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.45)' },
});
