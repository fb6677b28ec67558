import type { Ref } from 'react';
import type { TextInput } from 'react-native';
import { ErrorText } from '@/components/display/ErrorText';
import { DraftField } from '@/components/fields/DraftFields';
import { Card } from '@/components/layout/Card';
import { isTaskClosed } from '../taskConstants';
import type { TasksScreenState } from '../useTasksScreenState';

type Props = { s: TasksScreenState; reasonRef: Ref<TextInput> };

/** What is asked of whoever ends a task. */
export function TaskClosingFields({ s, reasonRef }: Props) {
  const { statusToSet, canWriteTasks } = s;
  const isClosing = !s.isSelectedTaskClosed && isTaskClosed({ status: statusToSet });
  if (!isClosing && !s.setStatusM.error) return null;
  return (
    <Card>
      {isClosing && s.reasonRequired && (
        <DraftField
          ref={reasonRef}
          drafts={s.closing}
          name="closureReason"
          placeholder={
            statusToSet === 'failed'
              ? 'Причина/комментарий (обязательно для провалено)'
              : 'Причина/комментарий (обязательно при закрытии просроченной задачи)'
          }
          multiline
          editable={canWriteTasks}
        />
      )}
      {isClosing && (
        <DraftField
          drafts={s.closing}
          name="reworkCount"
          placeholder="Количество переделок (опц.)"
          keyboardType="number-pad"
          selectTextOnFocus
          editable={canWriteTasks}
        />
      )}
      <ErrorText text={s.setStatusM.error} />
    </Card>
  );
}
