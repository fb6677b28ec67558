import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ErrorText } from '@/components/display/ErrorText';
import { FormDateTime, FormSelect, FormText } from '@/components/fields/FormFields';
import { NONE, namedOptions } from '@/components/fields/namedOptions';
import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { useFormSelector } from '@/data/useRecordForm';
import type { TaskCard } from '../state/useTaskCard';
import type { TaskDirectories } from '../state/useTaskDirectories';
import type { TaskRights } from '../state/useTaskRights';

type Props = { s: TaskRights & TaskDirectories & TaskCard };

export function TaskCardEditor({ s }: Props) {
  const { cardForm: form, saveTaskDetailsM } = s;
  const disabled = !s.canWriteTasks;
  const projects = s.projectsForSelect.filter(({ archivedAt }) => !archivedAt);
  return (
    <CollapsibleSection title="Редактировать карточку" storageKey="tasks-edit-card">
      <FormText form={form} name="title" label="Название" editable={!disabled} />
      <FormText form={form} name="description" label="Описание" multiline editable={!disabled} />
      <FormDateTime
        form={form}
        name="deadline"
        label="Срок"
        placeholder="2026-05-10T18:00"
        disabled={disabled}
      />
      <FormSelect
        form={form}
        name="counterpartyId"
        caption="Контрагент"
        options={[NONE, ...namedOptions(s.taskCounterpartiesList)]}
        query={s.counterpartiesQ}
        disabled={disabled}
      />
      {s.canReadProjects && (
        <FormSelect
          form={form}
          name="projectId"
          caption="Проект"
          options={[{ id: '', label: 'Без проекта' }, ...namedOptions(projects)]}
          query={s.projectsQ}
          disabled={disabled}
        />
      )}
      <SaveButton s={s} />
      <AppText kind="caption" tone="textMuted">
        {s.isManagerOrAbove
          ? 'Руководство может править любую задачу; исполнитель — свою.'
          : 'Доступно постановщику и исполнителю (по правилам сервера).'}
      </AppText>
      <ErrorText text={saveTaskDetailsM.error} />
    </CollapsibleSection>
  );
}

function SaveButton({ s }: Props) {
  const hasTitle = useFormSelector(s.cardForm, ({ title }) => title.trim() !== '');
  const { mutate, isPending } = s.saveTaskDetailsM;
  return (
    <Button
      main
      title={isPending ? 'Сохранение…' : 'Сохранить изменения'}
      busy={isPending}
      disabled={!s.canWriteTasks || !hasTitle}
      onPress={mutate}
    />
  );
}
