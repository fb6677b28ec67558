import type { LucideIcon } from 'lucide-react-native';
import KeyRound from 'lucide-react-native/icons/key-round';
import Mail from 'lucide-react-native/icons/mail';
import { View } from 'react-native';
import type { ChronicleEvent } from '@/api/chronicleApi';
import { AppText } from '@/components/display/AppText';
import { ChronicleFacts } from '@/components/display/ChronicleFacts';
import { chronicleActionRu, chronicleEntityRu } from '@/format/chronicleLabels';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { menuRouteIcon } from '@/navigation/MenuRouteIcon';
import { resolveChronicleMobileTarget } from '@/navigation/resolveChronicleMobileTarget';
import { space, tabular } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** For entities that link to no module, or whose module's icon would say too little. */
const OWN_ICONS: Record<string, LucideIcon> = {
  auth: KeyRound,
  user: menuRouteIcon('people'),
  outbound_email: Mail,
  expense_income_item: menuRouteIcon('money'),
  cash_location: menuRouteIcon('money'),
  cash_shift: menuRouteIcon('money'),
  deal: menuRouteIcon('deals'),
  project: menuRouteIcon('projects'),
  shipment: menuRouteIcon('inventory'),
  product: menuRouteIcon('inventory'),
  warehouse: menuRouteIcon('inventory'),
};

const iconOf = (entityType: string): LucideIcon =>
  (Object.hasOwn(OWN_ICONS, entityType) && OWN_ICONS[entityType]) ||
  menuRouteIcon(resolveChronicleMobileTarget(entityType, 'any')?.screen ?? 'chronicle');

/** What went wrong or went away is seen without reading. */
const isLoss = ({ action, payload }: ChronicleEvent) =>
  /delete|fail|удал/i.test(action) || payload?.status === 'failed';

export function ChronicleEventRow({ item: event }: { item: ChronicleEvent }) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const Icon = iconOf(event.entityType);
  const lost = isLoss(event);
  return (
    <View style={styles.row}>
      <View style={[styles.icon, lost && styles.lost]}>
        <Icon size={18} strokeWidth={2} color={lost ? colors.dangerText : colors.brand600} />
      </View>
      <View style={styles.texts}>
        <AppText kind="strong">{chronicleEntityRu(event.entityType)}</AppText>
        <AppText kind="second" tone="textSecondary">
          {chronicleActionRu(event.action)}
        </AppText>
        <AppText kind="caption" tone="textMuted" style={tabular}>
          {formatDateTimeRu(event.createdAt, event.createdAt)}
        </AppText>
        <ChronicleFacts payload={event.payload} style={styles.facts} />
      </View>
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  row: { flexDirection: 'row', gap: space.m },
  icon: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    backgroundColor: colors.accentSoft,
  },
  lost: { backgroundColor: colors.dangerBg },
  texts: { flex: 1 },
  facts: { marginTop: space.xs },
}));
