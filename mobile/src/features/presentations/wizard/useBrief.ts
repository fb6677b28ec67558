import {
  type Presentation,
  type PresentationType,
  type PresentationUsageMode,
  updatePresentationWizard,
} from '@/api/presentationsApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { cacheChange } from '@/lib/queryClient';
import { presentationKeys } from '../presentationKeys';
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

export const isBriefComplete = ({ type, taskDescription, audience, goal }: BriefFields) =>
  [type, taskDescription, audience, goal].every((text) => text.trim() !== '');

/** The brief and the notes of the materials, which one request saves. */
export function useBrief({ id, detailQ, say, setStep, inMessageLine }: WizardBase) {
  const form = useRecordForm({ query: detailQ, toFields, empty: toFields({}) });
  const saveM = useAction(async (then: 'stay' | 'next') => {
    await form.submit(async ({ title, type, usageMode, materialsNotes, ...brief }) => {
      const change = {
        title: title.trim() || undefined,
        type: (type as PresentationType) || undefined,
        usageMode: (usageMode as PresentationUsageMode) || undefined,
        brief: { ...brief, slideCountMode: 'auto' as const },
        materialsNotes: materialsNotes || null,
      };
      await updatePresentationWizard(id, change);
      cacheChange<Presentation>(presentationKeys.detail(id), change);
    });
    say('Сохранено');
    if (then === 'next') setStep(2);
    void invalidate('presentation');
  }, inMessageLine);
  return { form, saveM };
}
