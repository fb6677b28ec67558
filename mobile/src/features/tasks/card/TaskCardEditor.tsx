import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ErrorText } from '@/components/display/ErrorText';
import { DraftDateTime, DraftField, DraftSelect } from '@/components/fields/DraftFields';
import { NONE, namedOptions } from '@/components/fields/namedOptions';
import { CollapsibleSection } from '@/components/layout/CollapsibleSection';
import { useDraft } from '@/lib/drafts';
import { cardOf } from '../state/useTaskCard';
import type { TasksScreenState } from '../useTasksScreenState';

type Props = { s: TasksScreenState };

/** Follows the task field by field: what the user has changed stays, the rest is what others saved. */
export function TaskCardEditor({ s }: Props) {
  const { selected, cardChanges: drafts, saveTaskDetailsM } = s;
  if (!selected) return null;
  const card = cardOf(selected);
  const disabled = !s.canWriteTasks;
  const projects = s.projectsForSelect.filter(({ archivedAt }) => !archivedAt);
  return (
    <CollapsibleSection title="Редактировать карточку" storageKey="tasks-edit-card">
      <DraftField
        drafts={drafts}
        name="title"
        saved={card.title}
        label="Название"
        editable={!disabled}
      />
      <DraftField
        drafts={drafts}
        name="description"
        saved={card.description}
        label="Описание"
        multiline
        editable={!disabled}
      />
      <DraftDateTime
        drafts={drafts}
        name="deadline"
        saved={card.deadline}
        label="Срок"
        placeholder="2026-05-10T18:00"
        disabled={disabled}
      />
      <DraftSelect
        drafts={drafts}
        name="counterpartyId"
        saved={card.counterpartyId}
        caption="Контрагент"
        options={[NONE, ...namedOptions(s.taskCounterpartiesList)]}
        disabled={disabled}
      />
      {s.canReadProjects && (
        <DraftSelect
          drafts={drafts}
          name="projectId"
          saved={card.projectId}
          caption="Проект"
          options={[{ id: '', label: 'Без проекта' }, ...namedOptions(projects)]}
          disabled={disabled}
        />
      )}
      <SaveButton s={s} savedTitle={card.title} />
      <AppText kind="caption" tone="textMuted">
        {s.isManagerOrAbove
          ? 'Руководство может править любую задачу; исполнитель — свою.'
          : 'Доступно постановщику и исполнителю (по правилам сервера).'}
      </AppText>
      <ErrorText text={saveTaskDetailsM.error} />
    </CollapsibleSection>
  );
}

function SaveButton({ s, savedTitle }: Props & { savedTitle: string }) {
  const title = useDraft(s.cardChanges, 'title') ?? savedTitle;
  const { mutate, isPending } = s.saveTaskDetailsM;
  return (
    <Button
      main
      title={isPending ? 'Сохранение…' : 'Сохранить изменения'}
      busy={isPending}
      disabled={!s.canWriteTasks || title.trim() === ''}
      onPress={mutate}
    />
  );
}
