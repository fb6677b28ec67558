import ListFilter from 'lucide-react-native/icons/list-filter';
import { StyleSheet, View } from 'react-native';
import { NoAccess } from '@/components/access/NoAccess';
import { MoneyReadOnlyBanner } from '@/components/access/ReadOnlyBanner';
import { Chip } from '@/components/controls/Chips';
import { AppText } from '@/components/display/AppText';
import { DealWizardModal } from '@/features/dealWizard/DealWizardModal';
import { formatMoneyNumber } from '@/format/formatMoneyNumber';
import { ModuleRedirect } from '@/navigation/ModuleRedirect';
import { useOpenModule } from '@/navigation/useOpenModule';
import { useRouteParamsOnce } from '@/navigation/useRouteParamsOnce';
import { deviceGet } from '@/platform/deviceStorage';
import { useAppTheme } from '@/theme/ThemeProvider';
import { mobilePageCardStorageKey } from '@/uiPreferences';
import { MobilePageCardProvider, MobilePageCardStrip, UiBlock } from '@/uiVisibility';
import { CashShiftPanel } from './accounts/CashShiftPanel';
import { MoneyAccountsModal } from './accounts/MoneyAccountsModal';
import { BalancesBlock } from './BalancesBlock';
import { MoneyBankImportModal } from './bankImport/MoneyBankImportModal';
import { ItemsBlock } from './ItemsBlock';
import { MoneyFilterPanel } from './MoneyFilterPanel';
import { MoneyPageList } from './MoneyPageList';
import { QuickActionsBlock } from './QuickActionsBlock';
import { RegistryBlock } from './RegistryBlock';
import { useMoneyScreenState } from './useMoneyScreenState';

const PAGE = 'money';

// While the module is being loaded nobody waits for it yet: the first formatter takes its time to
// make, and a page whose last card is known is drawn once.
formatMoneyNumber(0);
void deviceGet(mobilePageCardStorageKey(PAGE));

/** The company's balances, articles and operations. */
export function MoneyScreen() {
  const s = useMoneyScreenState();
  const openModule = useOpenModule();
  const { setShowFilterFields } = s;
  const { colors } = useAppTheme();
  useRouteParamsOnce(['projectId', 'from', 'to', 'periodType', 'legalEntityId'], (params) => {
    const given = (value: string | undefined, use: (text: string) => void) => {
      if (value?.trim()) use(value.trim());
    };
    given(params.projectId, (projectId) => s.newOperation.set({ projectId }));
    given(params.from, s.setFrom);
    given(params.to, s.setTo);
    given(params.legalEntityId, s.setLegalEntityFilter);
  });
  if (s.usageMode === 'people_focus') {
    return (
      <ModuleRedirect
        to="dashboard"
        waiting="Переход на дашборд…"
        title="Экран недоступен"
        text="В режиме «Управление кадрами» раздел «Деньги» скрыт. Открыт дашборд — как в веб-версии."
      />
    );
  }
  if (!s.canReadMoney) {
    return (
      <NoAccess text="Нет доступа к разделу «Деньги» (нужны права на «Финансы» или «Сделки»)." />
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
            onPress={() => setShowFilterFields((shown) => !shown)}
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
      {s.accountsModalOpen && <MoneyAccountsModal s={s} />}
      {s.importModalOpen && <MoneyBankImportModal s={s} />}
      {s.isManagerOrAbove && (
        <DealWizardModal
          open={s.dealWizardOpen && s.canWriteDeals}
          onClose={() => s.setDealWizardOpen(false)}
          legalEntityId={s.legalEntityId}
          onLegalEntityChange={s.setLegalEntityFilter}
          onNavigateToDealsRegistry={() => openModule('deals')}
        />
      )}
    </MobilePageCardProvider>
  );
}

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
