import { StyleSheet, Text } from 'react-native';
import { getTaskStatusBadgePalette, getTaskStatusLabel } from './taskConstants';

export function TaskRowStatusBadge({ status }: { status?: string | null }) {
  const { bg, color } = getTaskStatusBadgePalette(status);
  return (
    <Text numberOfLines={1} style={[styles.badge, { backgroundColor: bg, color }]}>
      {getTaskStatusLabel(status)}
    </Text>
  );
}

const styles = StyleSheet.create({
  badge: {
    alignSelf: 'flex-start',
    paddingHorizontal: 7,
    paddingVertical: 1,
    borderRadius: 9,
    overflow: 'hidden',
    fontSize: 11,
    lineHeight: 16,
    fontWeight: '700',
  },
});
