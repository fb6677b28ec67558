import { StyleSheet, Text } from 'react-native';
import { font } from '@/theme/scale';
import { projectRegistryStatusColor, projectRegistryStatusLabelRu } from './projectRegistryStatus';

export function ProjectStatusBadge({ status }: { status: unknown }) {
  return (
    <Text
      numberOfLines={1}
      style={[styles.badge, { backgroundColor: projectRegistryStatusColor(status) }]}
    >
      {projectRegistryStatusLabelRu(status)}
    </Text>
  );
}

const styles = StyleSheet.create({
  badge: {
    ...font,
    alignSelf: 'flex-start',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 13,
    lineHeight: 18,
    fontWeight: '600',
    color: '#fff',
  },
});
