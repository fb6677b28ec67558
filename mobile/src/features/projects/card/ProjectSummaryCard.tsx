import type { Project } from '@/api/projectsApi';
import { AppText } from '@/components/display/AppText';
import { InfoRow } from '@/components/display/InfoRow';
import { Card } from '@/components/layout/Card';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { formatMoneyNumber, type MoneyValue } from '@/format/formatMoneyNumber';
import { PaidBar } from '../PaidBar';
import { ProjectStatusBadge } from '../ProjectStatusBadge';
import { amountOf, isPresent } from '../projectFigures';
import type { ProjectDetailState } from '../useProjectDetailState';

const roubles = (value: MoneyValue, absent = '—') =>
  isPresent(value) ? `${formatMoneyNumber(value)} ₽` : absent;

const GOOD_NEWS = { color: '#16a34a' };

type Props = {
  s: Pick<
    ProjectDetailState,
    'projectPaidIncome' | 'projectRemainingAmount' | 'projectTasksDoneEarly'
  >;
  project: Project;
};

export function ProjectSummaryCard({ s, project }: Props) {
  const { projectPaidIncome: paid, projectTasksDoneEarly: doneEarly } = s;
  const total = amountOf(project.totalAmount);
  return (
    <Card title="Сводка проекта">
      <InfoRow label="Статус:" value={<ProjectStatusBadge status={project.registryStatus} />} />
      <InfoRow
        strong
        label="Срок:"
        value={project.deadlineAt ? formatDateTimeRu(project.deadlineAt) : 'не задан'}
      />
      <InfoRow strong label="Сумма:" value={roubles(project.totalAmount, 'не задана')} />
      <InfoRow strong label="Оплачено:" value={roubles(paid)} />
      {paid !== null && total > 0 && <PaidBar paid={paid} total={total} />}
      <InfoRow strong label="Остаток:" value={roubles(s.projectRemainingAmount)} />
      <InfoRow strong label="Выполнено раньше срока:" value={String(doneEarly ?? '—')} />
      {doneEarly ? (
        <AppText kind="second" style={GOOD_NEWS}>
          Уведомление AI: в проекте есть задачи, завершённые раньше срока.
        </AppText>
      ) : null}
    </Card>
  );
}
