import { useNavigation } from '@react-navigation/native';
import ListFilter from 'lucide-react-native/icons/list-filter';
import Lock from 'lucide-react-native/icons/lock';
import { useEffect, useEffectEvent } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AppText } from '../../components/AppText';
import { Chip } from '../../components/Chips';
import { EmptyState } from '../../components/ListState';
import { MoneyReadOnlyBanner } from '../../components/ReadOnlyBanner';
import { SkeletonRows } from '../../components/Skeleton';
import { systemAlert } from '../../components/systemAlert';
import { useRouteParamsOnce } from '../../navigation/useRouteParamsOnce';
import { useScreenInFront } from '../../navigation/useScreenInFront';
import { useAuthProfile } from '../../session/useAuthProfile';
import { space } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { MobilePageCardProvider, MobilePageCardStrip, UiBlock } from '../../uiVisibility';
import { BalancesBlock } from './BalancesBlock';
import { CashShiftPanel } from './CashShiftPanel';
import { DealWizardHost } from './DealWizardHost';
import { ItemsBlock } from './ItemsBlock';
import { MoneyAccountsModal } from './MoneyAccountsModal';
import { MoneyBankImportModal } from './MoneyBankImportModal';
import { MoneyFilterPanel } from './MoneyFilterPanel';
import { MoneyPageList } from './MoneyPageList';
import { QuickActionsBlock } from './QuickActionsBlock';
import { RegistryBlock } from './RegistryBlock';
import { useMoneyScreenState } from './useMoneyScreenState';

const PAGE = 'money';

/** What the company has, earned and spent. */
export function MoneyScreen() {
  const s = useMoneyScreenState();
  const { isLoading } = useAuthProfile();
  const { colors } = useAppTheme();
  useRouteParamsOnce(['projectId', 'from', 'to', 'periodType', 'legalEntityId'], (params) => {
    const given = (value: string | undefined, use: (text: string) => void) => {
      if (value?.trim()) use(value.trim());
    };
    given(params.projectId, (projectId) => s.newOperation.setState({ projectId }));
    given(params.from, s.setFrom);
    given(params.to, s.setTo);
    given(params.legalEntityId, s.setLegalEntityFilter);
  });
  const isHidden = s.usageMode === 'people_focus';
  useDashboardInstead(isHidden);

  if (isHidden) {
    return (
      <View style={styles.center}>
        <ActivityIndicator color={colors.brand600} />
        <AppText tone="textMuted">Переход на дашборд…</AppText>
      </View>
    );
  }
  if (!s.canReadMoney) {
    return (
      <View style={styles.center}>
        {isLoading ? (
          <SkeletonRows count={6} />
        ) : (
          <EmptyState
            icon={Lock}
            text="Нет доступа к разделу «Деньги» (нужны права на «Финансы» или «Сделки»)."
          />
        )}
      </View>
    );
  }
  return (
    <MobilePageCardProvider pageKey={PAGE} enabled>
      <MoneyPageList s={s}>
        <View style={styles.title}>
          <AppText kind="pageTitle" accessibilityRole="header">
            Деньги
          </AppText>
          <Chip
            icon={ListFilter}
            title="Фильтр"
            selected={s.showFilterFields}
            onPress={() => s.setShowFilterFields((shown) => !shown)}
          />
        </View>
        {s.showFilterFields && <MoneyFilterPanel s={s} />}
        {!s.canWriteFinance && !s.canWriteDeals && (
          <MoneyReadOnlyBanner moduleLabelRu="Финансы / Сделки" colors={colors} />
        )}
        {s.isEmployee && <CashShiftPanel />}
        <MobilePageCardStrip />
        <UiBlock pageKey={PAGE} blockId="balances_ops">
          <BalancesBlock s={s} />
        </UiBlock>
        <UiBlock pageKey={PAGE} blockId="quick_actions">
          <QuickActionsBlock s={s} />
        </UiBlock>
        <UiBlock pageKey={PAGE} blockId="items">
          <ItemsBlock s={s} />
        </UiBlock>
        <UiBlock pageKey={PAGE} blockId="registry">
          <RegistryBlock s={s} />
        </UiBlock>
      </MoneyPageList>
      <MoneyAccountsModal s={s} />
      <MoneyBankImportModal s={s} />
      {s.isManagerOrAbove && <DealWizardHost s={s} />}
    </MobilePageCardProvider>
  );
}

/** A company that only manages its people has no money screen, wherever a link comes from. */
function useDashboardInstead(isHidden: boolean) {
  const navigation = useNavigation();
  const inFront = useScreenInFront();
  const leave = useEffectEvent(() => {
    navigation.reset({ index: 0, routes: [{ name: 'dashboard' as never }] });
    systemAlert(
      'Экран недоступен',
      'В режиме «Управление кадрами» раздел «Деньги» скрыт. Открыт дашборд — как в веб-версии.',
    );
  });
  useEffect(() => {
    if (isHidden && inFront) leave();
  }, [isHidden, inFront]);
}

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  center: { flex: 1, justifyContent: 'center', padding: space.xxl, gap: space.m },
});
