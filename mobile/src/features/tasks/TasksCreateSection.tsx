import { Button } from '@/components/controls/Button';
import { ErrorText } from '@/components/display/ErrorText';
import { DraftDateTime, DraftField, DraftSelect } from '@/components/fields/DraftFields';
import { namedOptions } from '@/components/fields/namedOptions';
import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { formatDateRu, prettyType } from '@/format/moneyUtils';
import { type Drafts, useDraft } from '@/lib/drafts';
import { ExtraAssignees } from './ExtraAssignees';
import type { NewTaskFields } from './state/useTaskCreation';
import { formatEmployeeOptionLabel, TASK_PRIORITY_LABELS } from './taskConstants';
import type { TasksScreenState } from './useTasksScreenState';

type Props = { s: TasksScreenState; onBulkDeleteAiRequest: () => void };

const PRIORITIES = Object.entries(TASK_PRIORITY_LABELS).map(([id, label]) => ({ id, label }));

const PROJECT = 'Проект (опционально)';
const ASSIGNEE = 'Исполнитель (по умолчанию вы)';
const DOCUMENT = 'Документ-основание (опц.)';
const OPERATION = 'Операция (опц.)';
const LOADING = { id: 'loading', label: 'Загрузка…', disabled: true };

export function TasksCreateSection({ s, onBulkDeleteAiRequest }: Props) {
  const { newTask, createTaskM, bulkDeleteAiTasksM } = s;
  const disabled = !s.canWriteTasks;

  const projects = s.projectsForSelect.filter(({ archivedAt }) => !archivedAt);
  const people = s.employeeProfilesList.map((profile) => ({
    id: profile.userId,
    label: formatEmployeeOptionLabel(profile),
  }));
  const documents = s.taskCreateDocsList.map(({ id, title, type }) => ({
    id,
    label: `${title || id} (${type ?? '—'})`,
  }));
  const operations = s.taskCreateOpsList.map(({ id, type, amount, currency, operationDate }) => ({
    id,
    label: `${prettyType(type)} · ${amount} ${currency ?? ''} · ${operationDate ? formatDateRu(operationDate) : ''}`,
  }));

  return (
    <CollapsibleSection title="Постановка задач" storageKey="tasks-create">
      <DraftField
        drafts={newTask}
        name="title"
        placeholder="Новая задача…"
        editable={!disabled}
        returnKeyType="done"
      />
      <DraftField
        drafts={newTask}
        name="description"
        placeholder="Описание (опционально)"
        multiline
        editable={!disabled}
      />
      {s.canReadProjects && (
        <DraftSelect
          drafts={newTask}
          name="createProjectId"
          caption={PROJECT}
          title="Проект"
          options={[{ id: '', label: PROJECT }, ...namedOptions(projects)]}
          disabled={disabled}
        />
      )}
      <DraftSelect
        drafts={newTask}
        name="priority"
        caption="Приоритет"
        options={PRIORITIES}
        disabled={disabled}
      />
      <DraftDateTime
        drafts={newTask}
        name="deadlineAt"
        label="Срок"
        placeholder="Дата и время"
        disabled={disabled}
      />
      <DraftSelect
        drafts={newTask}
        name="createAssigneeUserId"
        caption={ASSIGNEE}
        title="Исполнитель"
        options={[{ id: '', label: ASSIGNEE }, ...people]}
        onSelect={s.setCreateAssigneeUserId}
        disabled={disabled}
      />
      {people.length > 1 && (
        <ExtraAssignees
          newTask={newTask}
          people={people.filter(({ id }) => id !== s.primaryCreateAssignee)}
          onToggle={s.toggleExtraAssignee}
          disabled={disabled}
        />
      )}
      {s.isManagerOrAbove && (
        <>
          <DraftSelect
            drafts={newTask}
            name="documentId"
            caption={DOCUMENT}
            title="Документ"
            options={[{ id: '', label: DOCUMENT }, ...documents]}
            disabled={disabled}
          />
          <DraftSelect
            drafts={newTask}
            name="operationId"
            caption={OPERATION}
            title="Операция"
            options={[
              { id: '', label: OPERATION },
              ...(s.taskCreateOpsLoading ? [LOADING] : operations),
            ]}
            onOpen={s.loadTaskCreateOps}
            disabled={disabled}
          />
        </>
      )}
      <CreateButton newTask={newTask} createTaskM={createTaskM} disabled={disabled} />
      {s.isOwnerOrAdmin && (
        <Button
          small
          variant="quietDanger"
          title={bulkDeleteAiTasksM.isPending ? 'Удаление…' : 'Удалить все задачи AI'}
          busy={bulkDeleteAiTasksM.isPending}
          disabled={disabled}
          onPress={onBulkDeleteAiRequest}
        />
      )}
      <ErrorText text={createTaskM.error} />
    </CollapsibleSection>
  );
}

type CreateButtonProps = Pick<TasksScreenState, 'createTaskM'> & {
  newTask: Drafts<NewTaskFields>;
  disabled: boolean;
};

/** Alone in knowing whether there is a title: the section need not hear of each letter. */
function CreateButton({ newTask, createTaskM, disabled }: CreateButtonProps) {
  const isNamed = useDraft(newTask, 'title').trim() !== '';
  return (
    <Button
      main
      title={createTaskM.isPending ? 'Создание…' : 'Создать'}
      busy={createTaskM.isPending}
      disabled={disabled || !isNamed}
      onPress={createTaskM.mutate}
    />
  );
}
