import Lock from 'lucide-react-native/icons/lock';
import { StyleSheet, View } from 'react-native';
import { EmptyState } from '@/components/lists/ListState';
import { SkeletonRows } from '@/components/lists/SkeletonRows';
import { useAuthProfile } from '@/session/useAuthProfile';
import { space } from '@/theme/scale';

/** Replaces a screen that the user may not read, and any gated screen while the profile loads. */
export function NoAccess({ text }: { text: string }) {
  const { profile } = useAuthProfile();
  return (
    <View style={[styles.page, profile && styles.center]}>
      {profile ? <EmptyState icon={Lock} text={text} /> : <SkeletonRows count={6} />}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, padding: space.l },
  center: { justifyContent: 'center' },
});
