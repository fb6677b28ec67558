import {
  type EmployeeProfile,
  type EmployeeProfileChange,
  listEmployeeProfiles,
  listStaffingUnits,
  type StaffingUnit,
  upsertEmployeeProfile,
  upsertStaffingUnit,
} from '@/api/peopleApi';
import { cacheNew, cacheRecord } from '@/data/cacheRecord';
import { ChangedMeanwhileError } from '@/data/layOver';
import { writeInTurn } from '@/data/writes';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { staffingUnitsQuery } from './peopleKeys';

/** The profile as the server has it by now. It has no request of its own. */
export async function readProfile(userId: string): Promise<EmployeeProfile> {
  const profiles = await listEmployeeProfiles();
  return profiles.find((one) => String(one?.userId) === userId) ?? { userId };
}

/** The server keeps what is left out, but replaces `payload` as a whole. */
export async function saveProfile(change: EmployeeProfileChange) {
  const stored = await upsertEmployeeProfile(change);
  cacheRecord(['employee', change.userId], { ...change, ...stored });
  return stored;
}

/** All changes of the staffing table take turns: giving somebody a unit frees the one they had. */
const STAFFING_TABLE = ['staffingUnit', 'all', 'holders'] as const;

async function storeUnit(change: Partial<StaffingUnit>) {
  const stored = await upsertStaffingUnit(change);
  if (stored?.id && change.id) cacheRecord(['staffingUnit', stored.id], { ...change, ...stored });
  else if (stored?.id) cacheNew(staffingUnitsQuery.queryKey, stored);
  return stored;
}

export const saveUnit = (change: Partial<StaffingUnit>) =>
  writeInTurn(STAFFING_TABLE, () => storeUnit(change));

const holderOf = (unit: StaffingUnit | undefined) => unit?.assignedUserId || null;

/**
 * Gives the unit to the employee and frees every other unit that they hold; with null it only frees
 * this one. Never at the cost of somebody whom the user hasn't seen on it.
 */
export const assignUnit = (unitId: string, userId: string | null) =>
  writeInTurn(STAFFING_TABLE, async () => {
    const isThis = ({ id }: StaffingUnit) => id === unitId;
    const units = asItems(await listStaffingUnits());
    const unit = units.find(isThis);
    if (!unit) throw new Error('Должность не найдена');
    const shown = asItems(queryClient.getQueryData(staffingUnitsQuery.queryKey)).find(isThis);
    if (holderOf(unit) !== holderOf(shown)) {
      cacheRecord(['staffingUnit', unitId], unit);
      throw new ChangedMeanwhileError(
        'Эту должность только что переназначили. Проверьте, кто на ней, и повторите.',
      );
    }
    const others = userId ? units.filter((one) => !isThis(one) && holderOf(one) === userId) : [];
    for (const { id } of others) await storeUnit({ id, assignedUserId: null });
    await storeUnit({ id: unitId, assignedUserId: userId });
    return unit;
  });

/** An emptied field is left out of its request, so the server keeps the old value. */
export function whatStays<Name extends string>(
  labels: Record<Name, string>,
  changes: Partial<Record<NoInfer<Name>, unknown>>,
  stored: Record<NoInfer<Name>, unknown>,
) {
  const kept = (Object.keys(labels) as Name[]).filter((name) => {
    const typed = changes[name];
    return typeof typed === 'string' && !typed.trim() && stored[name];
  });
  return kept.length > 0
    ? `Прежнее значение осталось: ${kept.map((name) => labels[name]).join(', ')}`
    : '';
}
