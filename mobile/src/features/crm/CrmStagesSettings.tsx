import Pencil from 'lucide-react-native/icons/pencil';
import Plus from 'lucide-react-native/icons/plus';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { StyleSheet, View } from 'react-native';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { ChipRow } from '@/components/controls/Chips';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { AppText } from '@/components/display/AppText';
import { Notice } from '@/components/display/Notice';
import { FormText } from '@/components/fields/FormFields';
import { namedOptions } from '@/components/fields/namedOptions';
import { Card } from '@/components/layout/Card';
import { SectionRows } from '@/components/lists/SectionRows';
import { createOnce } from '@/data/createOnce';
import { useFormSelector } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import {
  type Removal,
  type Rename,
  type StageEditing,
  useStageEditing,
} from './board/useStageEditing';
import type { BoardColumn } from './state/useCrmBoard';

export const CRM_MAX_STAGES = 10;

type CrmStagesSettingsProps = {
  /** Typed names stay while it is folded, so the host keeps it mounted. */
  isOpen: boolean;
  pipelineId: string;
  columns: readonly BoardColumn[];
  /** Without the contacts every stage looks empty, so nothing is deleted before they have loaded. */
  hasContacts: boolean;
};

/** The host keys it by the pipeline, which ends a pending rename or deletion on a change. */
export function CrmStagesSettings({
  isOpen,
  pipelineId,
  columns,
  hasContacts,
}: CrmStagesSettingsProps) {
  const editing = useStageEditing(pipelineId);
  const { pending, begin, newStageForm, addM } = editing;
  const hasName = useFormSelector(newStageForm, ({ name }) => name.trim() !== '');
  const isFull = columns.length >= CRM_MAX_STAGES;
  if (!isOpen) return null;

  const renderRow = ({ stage, contacts }: BoardColumn) => {
    const stageId = stage.id;
    if (pending?.kind === 'rename' && pending.stageId === stageId) {
      return <RenameForm editing={editing} rename={pending} />;
    }
    const targetId = columns.find((other) => other.stage.id !== stageId)?.stage.id;
    return (
      <>
        <AppText kind="strong">
          {stage.name} <AppText tone="textMuted">({hasContacts ? contacts.length : '…'})</AppText>
        </AppText>
        <RowActions>
          <RowAction
            icon={Pencil}
            title="Переименовать"
            onPress={() => begin({ kind: 'rename', stageId })}
          />
          {targetId ? (
            <RowAction
              danger
              icon={Trash2}
              title="Удалить"
              disabled={!hasContacts}
              onPress={() => begin({ kind: 'delete', stageId, targetId })}
            />
          ) : null}
        </RowActions>
        {pending?.kind === 'delete' && pending.stageId === stageId && (
          <RemovalQuestion
            editing={editing}
            removal={pending}
            column={{ stage, contacts }}
            others={columns.map((other) => other.stage).filter(({ id }) => id !== stageId)}
          />
        )}
      </>
    );
  };

  return (
    <Card
      title="Этапы воронки"
      hint={`До ${CRM_MAX_STAGES} колонок. Отказных лидов кладите в «Не состоялось».`}
    >
      <SectionRows data={columns} keyExtractor={({ stage }) => stage.id} renderRow={renderRow} />
      <FormText
        form={newStageForm}
        name="name"
        editable={!isFull}
        placeholder={isFull ? `Лимит ${CRM_MAX_STAGES} этапов` : 'Новый этап'}
      />
      <Button
        wide
        variant="outline"
        icon={Plus}
        title="Добавить колонку"
        busy={addM.isPending}
        disabled={isFull || !hasName}
        onPress={() => createOnce(newStageForm, addM.mutate)}
      />
    </Card>
  );
}

function RenameForm({ editing, rename }: { editing: StageEditing; rename: Rename }) {
  const { setPending, renameForm, renameM } = editing;
  const hasName = useFormSelector(renameForm, ({ name }) => name.trim() !== '');
  const isSaving = renameM.isRunning(rename);
  return (
    <View style={styles.rename}>
      <FormText
        form={renameForm}
        name="name"
        // It closes with the save, and would take along what is typed meanwhile.
        editable={!isSaving}
        accessibilityLabel="Название этапа"
      />
      <ActionRow>
        <Button
          small
          title="Сохранить"
          busy={isSaving}
          disabled={!hasName}
          onPress={() => renameM.mutate(rename)}
        />
        <Button variant="quiet" title="Отмена" onPress={() => setPending(null)} />
      </ActionRow>
    </View>
  );
}

type RemovalQuestionProps = {
  editing: StageEditing;
  removal: Removal;
  column: BoardColumn;
  others: BoardColumn['stage'][];
};

function RemovalQuestion({ editing, removal, column, others }: RemovalQuestionProps) {
  const { setPending, deleteM } = editing;
  const isDeleting = deleteM.isRunning({ removal });
  const needsTarget = column.contacts.length > 0;
  const hasTarget = others.some(({ id }) => id === removal.targetId);
  const question = `Удалить «${column.stage.name}»?`;
  return (
    <View style={styles.question}>
      <Notice
        tone="warning"
        text={needsTarget ? `${question} Выберите этап для переноса лидов:` : question}
      >
        <View style={styles.choices}>
          {needsTarget && (
            <ChipRow
              options={namedOptions(others)}
              value={removal.targetId}
              disabled={isDeleting}
              onChange={(targetId) => setPending({ ...removal, targetId })}
            />
          )}
          <ActionRow>
            <Button
              small
              variant="danger"
              title="Подтвердить удаление"
              busy={isDeleting}
              disabled={needsTarget && !hasTarget}
              onPress={() =>
                deleteM.mutate({ removal, targetId: needsTarget ? removal.targetId : undefined })
              }
            />
            <Button variant="quiet" title="Отмена" onPress={() => setPending(null)} />
          </ActionRow>
        </View>
      </Notice>
    </View>
  );
}

const styles = StyleSheet.create({
  rename: { gap: space.s },
  question: { marginTop: space.s },
  choices: { marginTop: space.xs, gap: space.m },
});
