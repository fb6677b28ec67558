import { useQuery } from '@tanstack/react-query';
import { getMyEvaluationSummary } from '@/api/peopleMeApi';
import { MetricGrid } from '@/components/display/MetricGrid';
import { Notice } from '@/components/display/Notice';
import { bulleted } from '@/format/bulleted';
import { orDash } from '@/format/peopleLabels';
import { asItems } from '@/lib/asItems';
import { Lines } from './Lines';
import { profileKeys } from './profileKeys';
import { SummaryMissing } from './SummaryMissing';

export function EvaluationBlock() {
  const query = useQuery({
    queryKey: profileKeys.evaluation,
    queryFn: () => getMyEvaluationSummary(),
  });
  if (!query.data) return <SummaryMissing query={query} text="Сводка оценки пока недоступна." />;
  const { metrics, targets, nextStepHint } = query.data;
  const deviations = metrics?.regulationDeviationBreakdown;
  return (
    <>
      {metrics ? (
        <>
          <MetricGrid
            items={[
              { label: 'Балл эффективности', value: orDash(metrics.efficiencyScore) },
              { label: 'Соблюдение сроков', value: `${orDash(metrics.deadlineComplianceRate)}%` },
              {
                label: 'Ср. время до закрытия',
                value: `${orDash(metrics.createdToClosedAvgHours)} ч`,
              },
              { label: 'Ошибки/переделки', value: orDash(metrics.errorsAndReworksCount) },
            ]}
          />
          <Lines
            lines={[
              `Отклонения от регламента: ${orDash(metrics.regulationDeviationCount)} (сроки: ${orDash(deviations?.overdueByDeadline)}, гео: ${orDash(deviations?.geoNeedsVerification)}, инструкции: ${orDash(deviations?.outdatedInstruction)})`,
            ]}
          />
        </>
      ) : null}
      <Lines
        lines={asItems(targets?.byMetric)
          .slice(0, 5)
          .map(({ metric, plannedValue, factValue, completionRate }) =>
            bulleted(
              metric,
              `план: ${orDash(plannedValue)}`,
              `факт: ${orDash(factValue)}`,
              `выполнение: ${orDash(completionRate)}%`,
            ),
          )}
      />
      {nextStepHint ? <Notice text={nextStepHint} /> : null}
    </>
  );
}
