import ListFilter from 'lucide-react-native/icons/list-filter';
import { useEffect, useRef } from 'react';
import { Chip } from '@/components/controls/Chips';
import { ModuleGate } from '@/components/page/ModuleGate';
import { Page } from '@/components/page/Page';
import { PageCardScope } from '@/components/page/PageCardScope';
import type { PageHandle } from '@/components/page/PageScroller';
import { DealWizardModal } from '@/features/dealWizard/DealWizardModal';
import { dotted } from '@/format/dotted';
import { periodLabelOf } from '@/format/periodLabelOf';
import { useMobileShellNavigateToModule } from '@/navigation/useMobileShellNavigateToModule';
import { useRefetchOnFocus } from '@/navigation/useRefetchOnFocus';
import { useRouteParamsOnce } from '@/navigation/useRouteParamsOnce';
import { UiBlock, useMobilePageCardContextOptional } from '@/uiVisibility';
import { CashShiftPanel } from './accounts/CashShiftPanel';
import { MoneyAccountsModal } from './accounts/MoneyAccountsModal';
import { BalancesBlock } from './BalancesBlock';
import { MoneyBankImportModal } from './bankImport/MoneyBankImportModal';
import { ItemsBlock } from './ItemsBlock';
import { MoneyFilterPanel } from './MoneyFilterPanel';
import { QuickActionsBlock } from './QuickActionsBlock';
import { RegistryBlock } from './RegistryBlock';
import { useMoneyRights } from './state/useMoneyRights';
import { DRILLDOWN_LIST, LISTS_OF_PLACE, useMoneyLists } from './useMoneyLists';
import { useMoneyScreenState } from './useMoneyScreenState';

const PAGE = 'money';

const REFETCHED_ON_FOCUS = [
  ['legalEntities'],
  ['moneyBalances'],
  ['moneyAccounts'],
  ['moneyOperations'],
  ['moneyItemDrilldown'],
];

const HIDDEN_IN = {
  mode: 'people_focus',
  text: 'В режиме «Управление кадрами» раздел «Деньги» скрыт. Открыт дашборд — как в веб-версии.',
} as const;

/** The company's balances, articles and operations. */
export function MoneyScreen() {
  const { canReadMoney } = useMoneyRights();
  return (
    <ModuleGate
      hiddenIn={HIDDEN_IN}
      canRead={canReadMoney}
      noAccessText="Нет доступа к разделу «Деньги» (нужны права на «Финансы» или «Сделки»)."
    >
      <PageCardScope pageKey={PAGE}>
        <MoneyPage />
      </PageCardScope>
    </ModuleGate>
  );
}

function MoneyPage() {
  const s = useMoneyScreenState();
  const openModule = useMobileShellNavigateToModule();
  const lists = useMoneyLists(s);
  const page = useRef<PageHandle>(null);
  const cards = useMobilePageCardContextOptional();
  const { setShowFilterFields, drilldownItemId } = s;
  useRefetchOnFocus(REFETCHED_ON_FOCUS);
  useRouteParamsOnce(['projectId', 'from', 'to', 'periodType', 'legalEntityId'], (params) => {
    const given = (value: string | undefined, use: (text: string) => void) => {
      if (value?.trim()) use(value.trim());
    };
    given(params.projectId, (projectId) => {
      s.newOperation.set({ projectId });
      // The form is on this card, and the page may have been left on another.
      cards?.setActiveBlockId('registry');
    });
    given(params.from, s.setFrom);
    given(params.to, s.setTo);
    given(params.legalEntityId, s.setLegalEntityFilter);
  });
  // The drill-down opens below the articles, off screen.
  useEffect(() => {
    if (drilldownItemId) page.current?.scrollToList(DRILLDOWN_LIST);
  }, [drilldownItemId]);
  // The edit form is higher than the screen: without this its operation is out of sight once the
  // form has opened near the lower edge, or has closed above what the user was looking at.
  const { editPlace } = s;
  const editedId = s.editOp?.id;
  const lastEditedId = useRef<string>(undefined);
  useEffect(() => {
    const id = editedId ?? lastEditedId.current;
    lastEditedId.current = editedId;
    if (!id) return;
    for (const list of LISTS_OF_PLACE[editPlace]) page.current?.scrollToList(list, id);
  }, [editedId, editPlace]);

  return (
    <>
      <Page
        ref={page}
        pageKey={PAGE}
        title="Деньги"
        subtitle={dotted(
          periodLabelOf(s),
          s.legalEntityId && !s.legalEntitiesQ.data ? '' : s.selectedFilterLegalLabel,
        )}
        action={
          <Chip
            icon={ListFilter}
            title="Фильтр"
            selected={s.showFilterFields}
            onPress={() => setShowFilterFields((shown) => !shown)}
          />
        }
        readOnly={!s.canWriteFinance && !s.canWriteDeals && 'Финансы / Сделки'}
        top={
          <>
            {s.showFilterFields && <MoneyFilterPanel s={s} />}
            {s.isEmployee && <CashShiftPanel s={s} />}
          </>
        }
        lists={lists}
      >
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
      </Page>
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
    </>
  );
}
