import { ModuleGate } from '@/components/page/ModuleGate';
import { Page } from '@/components/page/Page';
import { UiBlock } from '@/uiVisibility';
import { ReportSchedulesSection } from './ReportSchedulesSection';
import { ReportSection } from './ReportSection';
import { useReportsScreenState } from './useReportsScreenState';

export function ReportsModuleScreen() {
  const s = useReportsScreenState();
  return (
    <ModuleGate canRead={s.canRead} noAccessText="Нет доступа к отчётам">
      <Page pageKey="reports" title="Отчеты" readOnly={!s.canWrite && 'Отчёты'}>
        <UiBlock pageKey="reports" blockId="main">
          <ReportSection s={s} />
        </UiBlock>
        <UiBlock pageKey="reports" blockId="schedules">
          <ReportSchedulesSection s={s} />
        </UiBlock>
      </Page>
    </ModuleGate>
  );
}
