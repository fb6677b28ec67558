import { useModuleAccess } from '@/access/useModuleAccess';
import { getMemberTrainingSections, setMemberTrainingSections } from '@/api/trainingApi';
import { Button } from '@/components/controls/Button';
import { Hint } from '@/components/display/Hint';
import { SectionChecklist } from './SectionChecklist';
import { useSectionAssignment } from './useSectionAssignment';

/** One member's extra sections. */
export function TrainingSectionsBody({ userId, autoSave }: { userId: string; autoSave: boolean }) {
  const canWrite = useModuleAccess().canWriteModule('people');
  const assignment = useSectionAssignment({
    of: 'member',
    id: userId,
    read: () => getMemberTrainingSections(userId),
    write: (sectionIds) => setMemberTrainingSections(userId, sectionIds),
    autoSave,
    savedText: autoSave ? undefined : 'Доп. разделы сохранены',
  });
  const hasButton = !autoSave && assignment.isLoaded && assignment.sections.items.length > 0;
  return (
    <>
      {hasButton && (
        <Hint>
          Дополнительные разделы добавляются к тем, что назначены по должности в штатном расписании.
        </Hint>
      )}
      <SectionChecklist assignment={assignment} disabled={!canWrite} />
      {hasButton && (
        <Button
          wide
          title="Сохранить разделы"
          busy={assignment.isSaving}
          disabled={!canWrite}
          onPress={assignment.save}
        />
      )}
    </>
  );
}
