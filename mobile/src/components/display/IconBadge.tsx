import type { LucideIcon } from 'lucide-react-native';
import { View } from 'react-native';
import { radius } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** An icon on a tinted square, at the start of a row or a tile. */
export function IconBadge({ icon: Icon }: { icon: LucideIcon }) {
  const { colors } = useAppTheme();
  return (
    <View style={stylesOf(colors).badge}>
      <Icon size={20} color={colors.brand600} strokeWidth={2} />
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.field,
    backgroundColor: colors.accentSoft,
  },
}));
