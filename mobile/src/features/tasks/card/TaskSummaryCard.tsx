import { AppText } from '../../../components/AppText';
import { Card } from '../../../components/Card';
import { formatDateTimeRu } from '../../../format/peopleUtils';
import { type PartProps, recordPart } from '../../../lib/recordPart';
import { getTaskPriorityLabel, getTaskStatusLabel, isTaskOverdue } from '../taskConstants';
import type { TasksScreenState } from '../useTasksScreenState';

const READS = ['selected'] as const;

type Props = PartProps<TasksScreenState, typeof READS>;

export const TaskSummaryCard = recordPart<Props>(READS, SummaryCard);

function SummaryCard({ s: { selected } }: Props) {
  if (!selected) return null;
  const { status, priority, deadlineAt, description } = selected;
  return (
    <Card>
      <AppText kind="strong">
        {`${getTaskStatusLabel(status)} · ${getTaskPriorityLabel(priority)}`}
      </AppText>
      <AppText kind="second" tone={isTaskOverdue(selected) ? 'dangerText' : 'textSecondary'}>
        {deadlineAt ? `Срок: ${formatDateTimeRu(deadlineAt)}` : 'Срок не установлен'}
      </AppText>
      {description ? <AppText selectable>{description}</AppText> : null}
    </Card>
  );
}
