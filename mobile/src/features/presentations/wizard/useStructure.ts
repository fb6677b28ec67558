import { useQuery } from '@tanstack/react-query';
import {
  approvePresentationStructure,
  generatePresentationStructure,
  getPresentationStructure,
  type PresentationStructure,
  type PresentationStructureSlide,
  patchPresentationStructure,
  resolvePresentationConflict,
  revertPresentationStructure,
} from '@/api/presentationsApi';
import { cacheChange } from '@/data/cacheRecord';
import { isEqual } from '@/data/isEqual';
import { ChangedMeanwhileError } from '@/data/layOver';
import { outlastConnection } from '@/data/outlastConnection';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { queryClient } from '@/lib/queryClient';
import { nullIfMissing, structureQuery } from '../presentationKeys';
import { editedSlides, slidesOf, toStructureFields } from './structureFields';
import type { WizardBase } from './useWizardBase';

/** Into the cache at once: the refetch may be slow or fail. */
const cacheCurrent = (id: string, change: PresentationStructure['current']) =>
  cacheChange<PresentationStructure>(structureQuery(id).queryKey, (structure) => ({
    ...structure,
    current: { ...structure.current, ...change },
  }));

const refusalsOf = (slides: readonly PresentationStructureSlide[]) =>
  Object.fromEntries(
    slides.flatMap(({ id, title }) => [
      [`title:${id}`, 'заголовок слайда'],
      [`mainIdea:${id}`, `слайд «${title || 'Без заголовка'}»`],
    ]),
  );

export function useStructure(
  { id, step, setStep, say, inMessageLine }: WizardBase,
  saveBrief: () => Promise<void>,
) {
  const record = ['presentation', id, 'structure'] as const;
  const structureQ = useQuery({ ...structureQuery(id), enabled: step === 3 });
  const storedSlides = slidesOf(structureQ.data);
  const form = useRecordForm({
    record,
    query: structureQ,
    toFields: toStructureFields,
    empty: toStructureFields(),
    refusals: refusalsOf(storedSlides),
  });
  const options = { ...inMessageLine, record, changes: ['presentation'] as const };
  /** Into the cache too, so that the user sees what a colleague has changed meanwhile. */
  const readLatest = () => queryClient.fetchQuery({ ...structureQuery(id), staleTime: 0 });

  /** The server has replaced the slides. The old ones leave the screen even if the refetch fails. */
  const startOver = () => {
    form.reset();
    void queryClient.resetQueries(structureQuery(id));
  };

  const saveSlides = () =>
    form.saveAll(
      () => getPresentationStructure(id),
      (fields, stored) => {
        const slides = editedSlides(slidesOf(stored), fields);
        // A colleague has created other slides, and what was typed into these would be lost.
        if (!storedSlides.every((shown) => slides.some((slide) => slide.id === shown.id))) {
          throw new ChangedMeanwhileError();
        }
        return { slides };
      },
      async ({ slides }) => {
        await patchPresentationStructure(id, slides);
        cacheCurrent(id, { slides });
      },
    );

  const generateM = useAction(async (isConfirmed: boolean) => {
    if (!isConfirmed) {
      // A colleague may have created slides since the wizard was opened. Once they are in the cache,
      // the step asks before it replaces them.
      if (slidesOf(await readLatest()).length > 0) {
        throw new ChangedMeanwhileError(
          'Структуру уже создали. Проверьте слайды, прежде чем заменять их новыми.',
        );
      }
    }
    // The slides are written from what the server has stored, so the typed notes go first.
    await saveBrief();
    await outlastConnection(
      () => generatePresentationStructure(id),
      async () => slidesOf(await getPresentationStructure(id).catch(nullIfMissing)),
    );
    say('Структура создана');
    setStep(3);
    startOver();
  }, options);

  const saveM = useAction(async () => {
    await saveSlides();
    say('Структура сохранена');
  }, options);

  const approveM = useAction(async () => {
    // The server approves what it has stored, so the edits on the screen go first.
    if (Object.keys(form.getChanges()).length > 0) await saveSlides();
    await approvePresentationStructure(id);
    say('Структура утверждена');
  }, options);

  const revertM = useAction(async () => {
    const shown = toStructureFields(structureQ.data);
    if (!isEqual(toStructureFields(await readLatest()), shown)) {
      throw new ChangedMeanwhileError(
        'Слайды только что изменили. Посмотрите их, прежде чем откатывать.',
      );
    }
    await revertPresentationStructure(id);
    say('Откат выполнен');
    startOver();
  }, options);

  const resolveM = useAction(
    async (choice: { conflictId: string; chosenValue: string }) => {
      const { conflictId, chosenValue } = choice;
      const latest = (await readLatest())?.current?.conflicts?.find((one) => one.id === conflictId);
      if (latest?.chosenValue) {
        throw new ChangedMeanwhileError(`Значение уже выбрано: ${latest.chosenValue}`);
      }
      await resolvePresentationConflict(id, choice);
      const { conflicts } = queryClient.getQueryData(structureQuery(id).queryKey)?.current ?? {};
      cacheCurrent(id, {
        conflicts: conflicts?.map((one) => (one.id === conflictId ? { ...one, chosenValue } : one)),
      });
      say('Значение выбрано');
    },
    { ...options, saves: null },
  );

  // Also what a wizard that was closed has left running.
  const isReplacing = generateM.isPending || revertM.isPending;

  return {
    structureQ,
    form,
    storedSlides,
    /** The slides on the screen are about to go, and with them what is typed into them. */
    isReplacing,
    isRewriting: isReplacing || saveM.isPending || approveM.isPending,
    generateM,
    saveM,
    approveM,
    revertM,
    resolveM,
  };
}
