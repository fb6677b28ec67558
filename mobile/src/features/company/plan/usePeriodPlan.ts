import { useQuery } from '@tanstack/react-query';
import { createDocument, listDocuments, updateDocument } from '@/api/documentsApi';
import {
  deletePlan,
  getPlan,
  type MoneyPlan,
  type PeriodType,
  upsertPlanWithSource,
} from '@/api/moneyPlanApi';
import { useLegalEntities } from '@/data/directories';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useRecordForm } from '@/data/useRecordForm';
import { plainObject } from '@/format/looseValues';
import { AS_ALERT } from '@/lib/errorTexts';
import { queryClient, refresh } from '@/lib/queryClient';
import { useKeptState } from '@/navigation/useKeptState';
import { normalizePeriodStart } from './normalizePeriodStart';
import { LOADING_PLAN_FIELDS, readAmounts, toPlanFields } from './planForm';

export type PeriodPlanState = ReturnType<typeof usePeriodPlan>;

const DOCUMENTS_KEY = ['businessPlanDocuments'];

const planOrNull = (response: MoneyPlan | null) => plainObject(response) ?? null;

export function usePeriodPlan(defaultLegalEntityId: string) {
  const [pickedEntityId, pickEntity] = useKeptState<string | null>('plan/entity', () => null);
  const legalEntityId = pickedEntityId ?? defaultLegalEntityId;
  const [period, setPeriod] = useKeptState('plan/period', () => ({
    periodType: 'month' as PeriodType,
    periodStart: normalizePeriodStart('month', ''),
  }));
  const { periodType, periodStart } = period;

  const selection = { ...period, legalEntityId: legalEntityId || undefined };
  const queryKey = ['moneyPlan', periodType, periodStart, legalEntityId];
  const subject = queryKey.join('|');
  const options = { ...AS_ALERT, subject };

  const legalEntities = useLegalEntities();
  const documents = useList({
    queryKey: DOCUMENTS_KEY,
    queryFn: () => listDocuments({ type: 'business_plan', limit: 50, offset: 0 }),
  });
  const planQ = useQuery({ queryKey, queryFn: () => getPlan(selection), select: planOrNull });
  const form = useRecordForm({
    key: subject,
    query: planQ,
    toFields: toPlanFields,
    empty: LOADING_PLAN_FIELDS,
    keptAs: 'plan/form',
  });
  // A kept form doesn't drop its edits by itself when another plan is chosen.
  const choosePeriod = (type: PeriodType, day: string) => {
    const start = normalizePeriodStart(type, day);
    if (type !== periodType || start !== periodStart) form.reset();
    setPeriod({ periodType: type, periodStart: start });
  };
  const setLegalEntityId = (id: string) => {
    if (id !== legalEntityId) form.reset();
    pickEntity(id);
  };

  // The cache gets the result first, so that a failed refetch doesn't bring the former plan back.
  const showStored = (plan: MoneyPlan | null) => {
    queryClient.setQueryData(queryKey, plan);
    return invalidate('plan', queryKey);
  };

  const saveM = useAction(
    async () => {
      const saved = await form.submit(async (fields) => {
        const plan = {
          ...selection,
          ...readAmounts(fields),
          sourceDocumentId: fields.sourceDocumentId || null,
        };
        await upsertPlanWithSource(plan);
        return plan;
      });
      await showStored(saved);
    },
    { ...options, keptAs: 'plan/save' },
  );

  const removeM = useAction(async () => {
    await deletePlan(selection);
    form.reset();
    await showStored(null);
  }, options);

  const createDocumentM = useAction(
    async () => {
      const amounts = readAmounts(form.getValues());
      const title = `Бизнес-план ${periodStart.slice(0, periodType === 'year' ? 4 : 7)}`;
      const { id } = await createDocument({ type: 'business_plan', title });
      // The document exists by now, so it is listed even if filling it fails.
      await updateDocument(id, {
        legalEntityId: legalEntityId || null,
        payload: { source: 'money_plan', ...period, ...amounts },
      }).finally(() => invalidate('document', DOCUMENTS_KEY));
      form.set({ sourceDocumentId: id });
      void refresh(['moneyPlanFact'], ['dashboard']);
    },
    { ...options, keptAs: 'plan/document' },
  );

  return {
    legalEntities,
    legalEntityId,
    setLegalEntityId,
    periodType,
    periodStart,
    choosePeriod,
    documents,
    planQ,
    form,
    saveM,
    removeM,
    createDocumentM,
  };
}
