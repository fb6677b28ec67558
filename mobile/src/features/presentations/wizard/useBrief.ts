import {
  getPresentation,
  type Presentation,
  type PresentationType,
  type PresentationUsageMode,
  type PresentationWizardBody,
  updatePresentationWizard,
} from '@/api/presentationsApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import type { WizardBase } from './useWizardBase';

const toFields = ({ title, type, usageMode, brief, materialsNotes }: Partial<Presentation>) => ({
  title: title ?? '',
  type: String(type ?? ''),
  usageMode: String(usageMode ?? ''),
  taskDescription: brief?.taskDescription ?? '',
  audience: brief?.audience ?? '',
  goal: brief?.goal ?? '',
  materialsNotes: materialsNotes ?? '',
});

export type BriefFields = ReturnType<typeof toFields>;

const toBody = (
  { title, type, usageMode, materialsNotes, ...brief }: BriefFields,
  stored: Presentation,
): PresentationWizardBody => ({
  title: title.trim() || undefined,
  type: (type as PresentationType) || undefined,
  usageMode: (usageMode as PresentationUsageMode) || undefined,
  brief: { ...stored.brief, ...brief, slideCountMode: 'auto' },
  materialsNotes: materialsNotes || null,
});

export const isBriefComplete = ({ type, taskDescription, audience, goal }: BriefFields) =>
  [type, taskDescription, audience, goal].every((text) => text.trim() !== '');

const REFUSALS = {
  title: 'название презентации',
  taskDescription: 'описание задачи',
  audience: 'аудиторию',
  goal: 'цель',
  materialsNotes: 'текст материалов',
};

/** The brief and the notes of the materials, which one request saves. */
export function useBrief({ id, record, detailQ, say, setStep, inMessageLine }: WizardBase) {
  const form = useRecordForm({
    record,
    query: detailQ,
    toFields,
    empty: toFields({}),
    refusals: REFUSALS,
  });
  const saveM = useAction(
    async (then: 'stay' | 'next') => {
      await form.saveAll(
        () => getPresentation(id),
        toBody,
        (body) => updatePresentationWizard(id, body),
      );
      say('Сохранено');
      if (then === 'next') setStep(2);
    },
    { ...inMessageLine, record, saves: form },
  );
  const saveEdits = async () => {
    if (Object.keys(form.getChanges()).length > 0) await saveM.mutateAsync('stay');
  };
  return { form, saveM, saveEdits };
}
