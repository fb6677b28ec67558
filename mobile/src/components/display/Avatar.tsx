import { StyleSheet, Text, View } from 'react-native';
import { avatarColor, initialsOf } from './avatarLook';

/** A circle with the initials of a name; beside the name itself it says nothing to a screen reader. */
export function Avatar({ name, size = 44 }: { name: string; size?: number }) {
  return (
    <View
      aria-hidden
      style={[
        styles.circle,
        { width: size, height: size, borderRadius: size / 2, backgroundColor: avatarColor(name) },
      ]}
    >
      <Text allowFontScaling={false} style={[styles.initials, { fontSize: size * 0.36 }]}>
        {initialsOf(name)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  circle: { alignItems: 'center', justifyContent: 'center' },
  initials: { color: '#ffffff', fontWeight: '700' },
});
