import { AppText } from '@/components/display/AppText';
import { Card } from '@/components/layout/Card';
import { formatDateTimeRu } from '@/format/peopleUtils';
import { getTaskPriorityLabel, getTaskStatusLabel, isTaskOverdue } from '../taskConstants';
import type { TasksScreenState } from '../useTasksScreenState';

type Props = { s: TasksScreenState };

export function TaskSummaryCard({ s: { selected } }: Props) {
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
