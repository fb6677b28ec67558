import { getStaffingTrainingSections, setStaffingTrainingSections } from '@/api/trainingApi';
import { AppText } from '@/components/display/AppText';
import { SectionChecklist } from './SectionChecklist';
import { useSectionAssignment } from './useSectionAssignment';
import { useTrainingEnabled } from './useTrainingEnabled';

/** The sections that everybody in a saved position gets. */
export function StaffingTrainingSectionsBlock({ staffingUnitId }: { staffingUnitId: string }) {
  const isEnabled = useTrainingEnabled();
  if (!isEnabled || !staffingUnitId) return null;
  return <UnitSections key={staffingUnitId} unitId={staffingUnitId} />;
}

function UnitSections({ unitId }: { unitId: string }) {
  const assignment = useSectionAssignment({
    of: 'staffing',
    id: unitId,
    read: () => getStaffingTrainingSections(unitId),
    write: (sectionIds) => setStaffingTrainingSections(unitId, sectionIds),
    autoSave: true,
    savedText: 'Разделы для должности сохранены',
  });
  return (
    <>
      <AppText kind="strong">Разделы обучения для должности</AppText>
      <SectionChecklist assignment={assignment} />
    </>
  );
}
