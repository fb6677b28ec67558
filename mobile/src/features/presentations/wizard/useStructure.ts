import { useQuery } from '@tanstack/react-query';
import {
  approvePresentationStructure,
  generatePresentationStructure,
  getPresentationStructure,
  patchPresentationStructure,
  resolvePresentationConflict,
  revertPresentationStructure,
} from '@/api/presentationsApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { queryClient, refresh } from '@/lib/queryClient';
import { presentationKeys } from '../presentationKeys';
import { nullIfMissing } from './nullIfMissing';
import { editedSlides, type StructureFields, slidesOf, toStructureFields } from './structureFields';
import type { WizardBase } from './useWizardBase';

export function useStructure({ id, step, setStep, say, inMessageLine }: WizardBase) {
  const queryKey = presentationKeys.structure(id);
  const structureQ = useQuery({
    queryKey,
    queryFn: () => getPresentationStructure(id).catch(nullIfMissing),
    enabled: step === 3,
  });
  const form = useRecordForm({
    query: structureQ,
    toFields: toStructureFields,
    empty: toStructureFields(),
  });
  const storedSlides = slidesOf(structureQ.data);

  /** The server has replaced the slides. The old ones leave the screen even if the refetch fails. */
  const startOver = async () => {
    form.reset();
    void queryClient.resetQueries({ queryKey });
    await invalidate('presentation', queryKey);
  };

  /**
   * A save sends every slide. After a failed refetch the loaded ones may be older than a settled
   * conflict, so they are fetched first.
   */
  const saveSlides = async (fields: StructureFields, changes: Partial<StructureFields>) => {
    if (!structureQ.isError) {
      return patchPresentationStructure(id, editedSlides(storedSlides, fields));
    }
    const fresh = await getPresentationStructure(id);
    const merged = { ...toStructureFields(fresh), ...changes } as StructureFields;
    return patchPresentationStructure(id, editedSlides(slidesOf(fresh), merged));
  };

  const generateM = useAction(async () => {
    await generatePresentationStructure(id);
    say('Структура создана');
    setStep(3);
    await startOver();
  }, inMessageLine);

  const saveM = useAction(async () => {
    await form.submit(saveSlides);
    say('Структура сохранена');
    await refresh(queryKey);
  }, inMessageLine);

  const approveM = useAction(async () => {
    // The server approves what it has stored, so the edits on the screen go first.
    await form.submit(async (fields, changes) => {
      if (Object.keys(changes).length > 0) await saveSlides(fields, changes);
    });
    await approvePresentationStructure(id)
      .then(() => say('Структура утверждена'))
      .finally(() => invalidate('presentation', queryKey));
  }, inMessageLine);

  const revertM = useAction(async () => {
    await revertPresentationStructure(id);
    say('Откат выполнен');
    await startOver();
  }, inMessageLine);

  const resolveM = useAction(
    async (choice: { conflictId: string; chosenValue: string }) => {
      await resolvePresentationConflict(id, choice);
      say('Значение выбрано');
      await refresh(queryKey);
    },
    { ...inMessageLine, rowId: ({ conflictId }) => conflictId },
  );

  // These replace the whole stored structure, so no other change may run beside them.
  const isRewriting = [generateM, saveM, approveM, revertM].some(({ isPending }) => isPending);

  return {
    structureQ,
    form,
    storedSlides,
    isRewriting,
    generateM,
    saveM,
    approveM,
    revertM,
    resolveM,
  };
}
