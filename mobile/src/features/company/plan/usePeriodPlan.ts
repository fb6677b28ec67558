import { queryOptions, useQuery } from '@tanstack/react-query';
import { createDocument, listDocuments } from '@/api/documentsApi';
import {
  deletePlan,
  getPlan,
  type MoneyPlan,
  type MoneyPlanKey,
  type PeriodType,
  upsertPlanWithSource,
} from '@/api/moneyPlanApi';
import { existingLegalEntityId, useLegalEntities } from '@/data/directories';
import { isEqual } from '@/data/isEqual';
import { leaveForm, useAskOnClose } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useFormChanged, useRecordForm } from '@/data/useRecordForm';
import { plainObject } from '@/format/looseValues';
import { AS_ALERT } from '@/lib/errorTexts';
import { queryClient } from '@/lib/queryClient';
import { useKeptState } from '@/navigation/useKeptState';
import { normalizePeriodStart } from './normalizePeriodStart';
import { LOADING_PLAN_FIELDS, readAmounts, toPlanFields } from './planForm';

export type PeriodPlanState = ReturnType<typeof usePeriodPlan>;

const planQuery = (key: MoneyPlanKey) =>
  queryOptions({
    queryKey: ['moneyPlan', key.periodType, key.periodStart, key.legalEntityId ?? ''],
    queryFn: async (): Promise<MoneyPlan | null> => plainObject(await getPlan(key)) ?? null,
  });

const REFUSALS = {
  income: 'приход по плану',
  expense: 'расход по плану',
  profit: 'прибыль по плану',
};

export function usePeriodPlan(defaultLegalEntityId: string) {
  const legalEntities = useLegalEntities();
  const [pickedEntityId, pickEntity] = useKeptState<string | null>('plan/entity', () => null);
  const legalEntityId =
    pickedEntityId ?? existingLegalEntityId(defaultLegalEntityId, legalEntities);
  const isDeleted = existingLegalEntityId(legalEntityId, legalEntities) !== legalEntityId;
  const [period, setPeriod] = useKeptState('plan/period', () => ({
    periodType: 'month' as PeriodType,
    periodStart: normalizePeriodStart('month', ''),
  }));
  const { periodType, periodStart } = period;

  const selection = { ...period, legalEntityId: legalEntityId || undefined };
  const id = [periodType, periodStart, legalEntityId].join('|');
  const record = ['plan', id] as const;

  const documents = useList({
    queryKey: ['businessPlanDocuments'],
    queryFn: () => listDocuments({ type: 'business_plan', limit: 50, offset: 0 }),
  });
  const planQ = useQuery(planQuery(selection));
  const form = useRecordForm({
    record,
    query: planQ,
    toFields: toPlanFields,
    empty: LOADING_PLAN_FIELDS,
    keptAs: 'plan/form',
    refusals: REFUSALS,
  });
  useAskOnClose('plan', form);

  // Typed figures stay with the legal entity in sight when a colleague deletes it or sets another default.
  const isTyped = useFormChanged(form);
  if (isTyped && pickedEntityId === null) pickEntity(legalEntityId);
  if (!isTyped && isDeleted) pickEntity(null);
  const assertListed = () => {
    if (isDeleted) throw new Error('Выбранного юрлица больше нет в списке. Выберите другое.');
  };

  /** A plan has no id by which the cache would find it. */
  const cachePlan = (plan: MoneyPlan | null) => {
    const { queryKey } = planQuery(selection);
    const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
    queryClient.setQueryData(queryKey, plan, { updatedAt });
  };

  const saveM = useAction(
    async () => {
      assertListed();
      await form.saveAll(
        // One that was deleted meanwhile is saved again as it is shown.
        async () => plainObject(await getPlan(selection)) ?? planQ.data ?? null,
        (fields) => ({
          ...selection,
          ...readAmounts(fields),
          sourceDocumentId: fields.sourceDocumentId || null,
        }),
        async (plan) => {
          await upsertPlanWithSource(plan);
          cachePlan(plan);
        },
      );
    },
    { ...AS_ALERT, record },
  );

  const removeM = useAction(
    async () => {
      const typed = form.getChanges();
      await deletePlan(selection);
      // What has been typed since is for a new plan.
      if (isEqual(form.getChanges(), typed)) form.reset();
      cachePlan(null);
    },
    { ...AS_ALERT, record },
  );

  const createDocumentM = useAction(
    async () => {
      assertListed();
      const figures = readAmounts(form.getValues());
      const title = `Бизнес-план ${periodStart.slice(0, periodType === 'year' ? 4 : 7)}`;
      const created = await createDocument({
        type: 'business_plan',
        title,
        legalEntityId: legalEntityId || undefined,
        payload: { source: 'money_plan', ...period, ...figures },
      });
      form.set({ sourceDocumentId: created.id });
    },
    { ...AS_ALERT, record: ['plan', id, 'document'], changes: ['document', 'plan'] },
  );

  return {
    legalEntities,
    legalEntityId,
    setLegalEntityId: (next: string) => {
      if (next === legalEntityId) pickEntity(next);
      else leaveForm(form, () => pickEntity(next));
    },
    periodType,
    periodStart,
    choosePeriod: (type: PeriodType, day: string) => {
      const start = normalizePeriodStart(type, day);
      if (type === periodType && start === periodStart) return;
      leaveForm(form, () => setPeriod({ periodType: type, periodStart: start }));
    },
    documents,
    planQ,
    form,
    saveM,
    removeM,
    createDocumentM,
  };
}
