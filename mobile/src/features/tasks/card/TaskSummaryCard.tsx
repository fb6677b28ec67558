import type { Task } from '@/api/tasksApi';
import { AppText } from '@/components/display/AppText';
import { Card } from '@/components/layout/Card';
import { formatDateTimeRu } from '@/format/peopleUtils';
import { useToday } from '@/lib/useToday';
import { getTaskPriorityLabel, getTaskStatusLabel, isTaskOverdue } from '../taskConstants';

export function TaskSummaryCard({ task }: { task: Task }) {
  const today = useToday();
  const { status, priority, deadlineAt, description } = task;
  return (
    <Card>
      <AppText kind="strong">
        {`${getTaskStatusLabel(status)} · ${getTaskPriorityLabel(priority)}`}
      </AppText>
      <AppText kind="second" tone={isTaskOverdue(task, today) ? 'dangerText' : 'textSecondary'}>
        {deadlineAt ? `Срок: ${formatDateTimeRu(deadlineAt)}` : 'Срок не установлен'}
      </AppText>
      {description ? <AppText selectable>{description}</AppText> : null}
    </Card>
  );
}
