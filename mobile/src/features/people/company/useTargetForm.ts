import type { RoleInCompany } from '@/access/moduleAccess';
import type { PeriodType } from '@/api/moneyApi';
import { type TargetMetric, upsertEmployeeTarget } from '@/api/peopleApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { readDecimal } from '@/format/decimalInput';
import { useToday } from '@/lib/useToday';
import { notifyInfo } from '@/toast';

export function useTargetForm() {
  const today = useToday();
  const targetForm = useRecordForm({
    record: ['target'],
    empty: {
      targetMetric: 'revenue' as TargetMetric,
      targetPeriodType: 'month' as PeriodType,
      targetPeriodStart: today,
      targetPlanned: '100000',
      targetForUserId: '',
      targetForRole: '',
    },
  });
  const upsertTargetM = useAction(
    async () => {
      await targetForm.submit(
        async (values) =>
          upsertEmployeeTarget({
            metric: values.targetMetric,
            periodType: values.targetPeriodType,
            periodStart: values.targetPeriodStart,
            plannedValue:
              readDecimal(values.targetPlanned, 'Плановое значение должно быть числом') ?? 0,
            userId: values.targetForUserId || undefined,
            // The role is free text; the server refuses one that it doesn't know.
            roleInCompany: (values.targetForRole.trim() as RoleInCompany) || undefined,
          }),
        { clear: [] },
      );
      notifyInfo('Цель сохранена');
    },
    { refetches: ['target'] },
  );
  return { targetForm, upsertTargetM };
}
