import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet';
import type { ReactNode } from 'react';
import { Hint } from '@/components/display/Hint';
import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { EmptyState } from '@/components/lists/ListState';
import { ModuleGate } from '@/components/page/ModuleGate';
import { Page } from '@/components/page/Page';
import { UiBlock } from '@/uiVisibility';
import { IntegrationsBankSection } from './banks/IntegrationsBankSection';
import { useBankReturn } from './banks/useBankReturn';
import { IntegrationsMoyskladSection } from './moysklad/IntegrationsMoyskladSection';
import { IntegrationsCategorizationSection } from './rules/IntegrationsCategorizationSection';
import { IntegrationsSyncRunsSection } from './runs/IntegrationsSyncRunsSection';
import { useIntegrationsScreenState } from './useIntegrationsScreenState';

const PAGE = 'integrations';

/** Connections to outside services, and the history of the data exchange with them. */
export function IntegrationsModuleScreen() {
  const { canRead, canWrite, persistLlmToggle, ...llm } = useIntegrationsScreenState();
  useBankReturn();
  return (
    <ModuleGate canRead={canRead} noAccessText="Нет доступа к интеграциям">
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
          <IntegrationsBankSection canWrite={canWrite} />
        </Block>
        <Block id="moysklad" title="МойСклад">
          <IntegrationsMoyskladSection canWrite={canWrite} />
        </Block>
        <Block id="categorization" title="Автокатегоризация платежей">
          <IntegrationsCategorizationSection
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
    </ModuleGate>
  );
}

const Block = ({ id, title, children }: { id: string; title: string; children: ReactNode }) => (
  <UiBlock pageKey={PAGE} blockId={id}>
    <CollapsibleSection title={title} storageKey={`${PAGE}-${id.replace('_', '-')}`}>
      {children}
    </CollapsibleSection>
  </UiBlock>
);
