import type { Ref } from 'react';
import type { TextInput } from 'react-native';
import { ErrorText } from '@/components/display/ErrorText';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import type { OpenTask } from '../state/useOpenTask';
import type { TaskClosing } from '../state/useTaskClosing';
import type { TaskRights } from '../state/useTaskRights';
import { isTaskClosed } from '../taskConstants';

type Props = { s: TaskRights & OpenTask & TaskClosing; reasonRef: Ref<TextInput> };

/** The reason and the rework count of a task that is being closed. */
export function TaskClosingFields({ s, reasonRef }: Props) {
  const { statusToSet, canWriteTasks } = s;
  const isClosing = !s.isSelectedTaskClosed && isTaskClosed({ status: statusToSet });
  if (!isClosing && !s.setStatusM.error) return null;
  return (
    <Card>
      {isClosing && s.reasonRequired && (
        <FormText
          ref={reasonRef}
          form={s.closingForm}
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
        <FormText
          form={s.closingForm}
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
