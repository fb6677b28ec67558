import { ModuleGate } from '@/components/page/ModuleGate';
import { useRouteParamsOnce } from '@/navigation/useRouteParamsOnce';
import { DealsRegistrySection } from './DealsRegistrySection';
import { useDealsRegistry } from './useDealsRegistry';

export function DealsModuleScreen() {
  return (
    <ModuleGate canRead="deals" noAccessText="Нет доступа к разделу «Сделки».">
      <DealsPage />
    </ModuleGate>
  );
}

const FRAME = { pageKey: 'deals' } as const;

function DealsPage() {
  const m = useDealsRegistry(true);
  useRouteParamsOnce(['counterpartyId', 'openDealId', 'highlightEmailId'], (params) => {
    const counterpartyId = params.counterpartyId?.trim();
    const dealId = params.openDealId?.trim();
    if (counterpartyId) m.setDealRegistryCp(counterpartyId);
    if (dealId) m.setSelectedDealForDocsId(dealId);
    m.setHighlightEmailId(params.highlightEmailId?.trim() || null);
  });
  return <DealsRegistrySection m={m} frame={FRAME} blockId="registry" />;
}
