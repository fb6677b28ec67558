import { useRef, useState } from 'react';
import {
  getTimesheetSummaryForUser,
  patchTimesheetAdjustment,
  type TimesheetAdjustment,
  type TimesheetDay,
} from '@/api/peopleApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { mayHaveHappened } from '@/data/writes';
import { utcDayRange } from '@/format/utcBounds';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { peopleKeys } from '../peopleKeys';
import type { TimesheetMatrixRow } from './timesheetMatrix';
import type { OfficeRow } from './useTimesheet';

type OpenDay = { userId: string; date: string; employeeLabel: string };

const fieldsOf = (day: Partial<TimesheetDay>) => ({
  manualHours: String(
    (day.isManual ? day.manualHours : null) ?? day.finalHours ?? day.approxWorkedHours ?? 0,
  ),
  comment: day.adjustmentComment ?? '',
});

export function adjustmentOf(fields: ReturnType<typeof fieldsOf>): TimesheetAdjustment {
  const hours = Number.parseFloat(fields.manualHours.replace(',', '.'));
  if (!(hours >= 0 && hours <= 24)) throw new Error('Введите часы от 0 до 24');
  return { manualHours: Math.round(hours * 100) / 100, comment: fields.comment.trim() || null };
}

async function readDay({ userId, date }: OpenDay): Promise<Partial<TimesheetDay>> {
  const { from, to } = utcDayRange(date, date);
  const summary = await getTimesheetSummaryForUser(userId, from, to);
  return asItems(summary?.days).find((day) => day.date === date) ?? {};
}

/** Until a refetch succeeds the day would reopen with its old hours. */
function cacheAdjustment(
  { userId, date }: OpenDay,
  day: TimesheetDay | undefined,
  { manualHours, comment }: TimesheetAdjustment,
) {
  const adjusted: TimesheetDay = {
    status: '',
    ...day,
    date,
    isManual: manualHours !== null,
    manualHours,
    finalHours: manualHours ?? day?.calculatedHours,
    adjustmentComment: comment,
  };
  queryClient.setQueriesData<OfficeRow[]>({ queryKey: peopleKeys.officeRows }, (rows) =>
    rows?.map((row) =>
      row.userId === userId
        ? { ...row, days: [...row.days.filter((other) => other.date !== date), adjusted] }
        : row,
    ),
  );
}

const NO_DAY: Partial<TimesheetDay> = {};

const REFUSALS = { manualHours: 'часы', comment: 'комментарий' };

export function useTimesheetDayEdit(
  canEditDays: boolean,
  rows: TimesheetMatrixRow[],
  { dataUpdatedAt }: { dataUpdatedAt: number },
) {
  const [timesheetEdit, setTimesheetEdit] = useState<(OpenDay & { tapped?: TimesheetDay }) | null>(
    null,
  );
  const { userId = '', date = '', tapped } = timesheetEdit ?? {};
  const dayOf = (opened: Pick<OpenDay, 'userId' | 'date'>) =>
    rows.find(({ profile }) => String(profile.userId) === opened.userId)?.dayMap.get(opened.date);
  const latest = dayOf({ userId, date });
  // A reset without a response may have changed it since it was tapped. What the clock has counted
  // is no change: after a save without a response it would replace the typed hours.
  const day = tapped && !tapped.isManual && !latest?.isManual ? tapped : latest;
  const record = ['timeLog', userId, date] as const;
  const dayForm = useRecordForm({
    record,
    query: { data: day ?? NO_DAY, dataUpdatedAt },
    toFields: fieldsOf,
    empty: fieldsOf(NO_DAY),
    refusals: REFUSALS,
  });

  // A reset without a response may have emptied the day: the hours in the dialog are all the user's.
  const lostReset = useRef('');
  const patchTimesheetAdjustmentM = useAction(
    async (kind: 'save' | 'reset') => {
      if (!timesheetEdit) return;
      const send = async (adjustment: TimesheetAdjustment) => {
        await patchTimesheetAdjustment(userId, date, adjustment);
        cacheAdjustment(timesheetEdit, day, adjustment);
      };
      const name = record.join();
      if (kind === 'reset') {
        await send({ manualHours: null, comment: null }).catch((failure: unknown) => {
          if (mayHaveHappened(failure)) lostReset.current = name;
          throw failure;
        });
        dayForm.reset();
      } else {
        const isTyped = dayForm.getChanges().manualHours !== undefined;
        if (isTyped) {
          // As they will be stored: typed as "7,333", they would count as somebody else's afterwards.
          const { manualHours } = adjustmentOf(dayForm.getValues());
          dayForm.set({ manualHours: String(manualHours) });
        }
        const typed = dayForm.getValues();
        const finalHours = Number(typed.manualHours);
        const read = async (): Promise<Partial<TimesheetDay>> => {
          const stored = await readDay(timesheetEdit);
          // Hours set by hand were not emptied, or a colleague has set them since.
          if (stored.isManual) return stored;
          if (lostReset.current === name) return { finalHours, adjustmentComment: typed.comment };
          // What the clock has counted meanwhile is nobody's change: typed hours stay.
          return isTyped && !day?.isManual ? { ...stored, finalHours } : stored;
        };
        await dayForm.saveAll(read, adjustmentOf, send);
      }
      if (lostReset.current === name) lostReset.current = '';
      setTimesheetEdit((now) => (now === timesheetEdit ? null : now));
      notifyInfo('Сохранено');
    },
    { record, changes: ['timeLog'] },
  );

  return {
    canEditDays,
    timesheetEdit,
    calculatedHours: day?.calculatedHours ?? 0,
    dayForm,
    patchTimesheetAdjustmentM,
    openTimesheetDayEdit: (opened: OpenDay) =>
      canEditDays && setTimesheetEdit({ ...opened, tapped: dayOf(opened) }),
    closeTimesheetEdit: () => {
      // After a save without a response the next opening would show the cancelled hours as the day's.
      if (!patchTimesheetAdjustmentM.isPending) dayForm.reset();
      setTimesheetEdit(null);
    },
    submitTimesheetEdit: () => patchTimesheetAdjustmentM.mutate('save'),
    resetTimesheetAdjustment: () => patchTimesheetAdjustmentM.mutate('reset'),
  };
}
