import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet';
import type { ReactNode } from 'react';
import { Hint } from '@/components/display/Hint';
import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { EmptyState } from '@/components/lists/ListState';
import { ModuleGate } from '@/components/page/ModuleGate';
import { Page } from '@/components/page/Page';
import { PageCardScope } from '@/components/page/PageCardScope';
import type { BlockId } from '@/uiPreferences';
import { UiBlock, useBlockShown } from '@/uiVisibility';
import { IntegrationsBankSection } from './banks/IntegrationsBankSection';
import { useBankConnections } from './banks/useBankConnections';
import { useBankReturn } from './banks/useBankReturn';
import { IntegrationsMoyskladSection } from './moysklad/IntegrationsMoyskladSection';
import { useMoyskladConnections } from './moysklad/useMoyskladConnections';
import { IntegrationsCategorizationSection } from './rules/IntegrationsCategorizationSection';
import { useCategorizationRules } from './rules/useCategorizationRules';
import { IntegrationsSyncRunsSection } from './runs/IntegrationsSyncRunsSection';
import { useIntegrationsScreenState } from './useIntegrationsScreenState';

const PAGE = 'integrations';

/** Connections to outside services, and the history of the data exchange with them. */
export function IntegrationsModuleScreen() {
  const { canRead, ...state } = useIntegrationsScreenState();
  useBankReturn();
  return (
    <ModuleGate canRead={canRead} noAccessText="Нет доступа к интеграциям">
      <PageCardScope pageKey={PAGE}>
        <IntegrationsPage {...state} />
      </PageCardScope>
    </ModuleGate>
  );
}

type PageProps = Omit<ReturnType<typeof useIntegrationsScreenState>, 'canRead'>;

function IntegrationsPage({ canWrite, persistLlmToggle, ...llm }: PageProps) {
  const isShown = useBlockShown(PAGE);
  // Held here because a hidden card unmounts, which would drop typed text and a running request's lock.
  const banks = useBankConnections(isShown('banks'));
  const moysklad = useMoyskladConnections(isShown('moysklad'));
  const rules = useCategorizationRules(isShown('categorization'));
  return (
    <Page
      pageKey={PAGE}
      title="Интеграции"
      subtitle="Здесь подключаются внешние сервисы и отображается история обмена данными."
      readOnly={!canWrite && 'Интеграции'}
    >
      <Block id="banks" title="Банки и выписки">
        <Hint>
          Подключите банк к нужному юрлицу, укажите расчетный счёт и подтвердите доступ к банку.
          После этого можно загрузить выписку и сразу провести операции в «Деньги».
        </Hint>
        <IntegrationsBankSection s={banks} canWrite={canWrite} />
      </Block>
      <Block id="moysklad" title="МойСклад">
        <IntegrationsMoyskladSection s={moysklad} canWrite={canWrite} />
      </Block>
      <Block id="categorization" title="Автокатегоризация платежей">
        <IntegrationsCategorizationSection
          s={rules}
          canWrite={canWrite}
          onLlmChange={persistLlmToggle}
          {...llm}
        />
      </Block>
      <Block id="sync_runs" title="Журнал синхронизаций">
        <Hint>Здесь видны последние запуски обмена данными и их результат.</Hint>
        <IntegrationsSyncRunsSection canWrite={canWrite} />
      </Block>
      <Block id="bulk_import" title="Массовый импорт">
        <EmptyState
          icon={FileSpreadsheet}
          text="Массовую загрузку данных можно выполнить в разделе «Деньги»."
        />
      </Block>
    </Page>
  );
}

type BlockProps = { id: BlockId<typeof PAGE>; title: string; children: ReactNode };

const Block = ({ id, title, children }: BlockProps) => (
  <UiBlock pageKey={PAGE} blockId={id}>
    <CollapsibleSection title={title} storageKey={`${PAGE}-${id.replace('_', '-')}`}>
      {children}
    </CollapsibleSection>
  </UiBlock>
);
