import type { RoleInCompany } from '@/access/moduleAccess';
import {
  deleteStaffingUnit,
  type EmployeeProfile,
  type EmployeeProfileChange,
  patchMemberAccess,
  type StaffingUnit,
  upsertEmployeeProfile,
  upsertStaffingUnit,
} from '@/api/peopleApi';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { peopleKeys } from './peopleKeys';

// Forms are filled from the cached lists. Each write goes into its list at once, or after a failed
// refetch the next save would send the old values back.

function cacheProfile(userId: string, change: Partial<EmployeeProfile>) {
  queryClient.setQueryData<EmployeeProfile[]>(
    peopleKeys.profiles,
    (profiles) =>
      profiles &&
      asItems(profiles).map((one) =>
        String(one?.userId) === userId ? { ...one, ...change } : one,
      ),
  );
}

export const cacheRole = (userId: string, roleInCompany: RoleInCompany) =>
  cacheProfile(userId, { roleInCompany });

export async function saveProfile(change: EmployeeProfileChange) {
  const stored = await upsertEmployeeProfile(change);
  cacheProfile(change.userId, stored);
  return stored;
}

export async function saveAccess(userId: string, body: Parameters<typeof patchMemberAccess>[1]) {
  const stored = await patchMemberAccess(userId, body);
  cacheRole(userId, body.roleInCompany);
  // By prefix: a card that was opened again during the save holds its own copy of the old rights.
  if (stored?.userId)
    queryClient.setQueriesData({ queryKey: peopleKeys.memberAccess(userId) }, stored);
  return stored;
}

export const cachedUnits = () =>
  asItems(queryClient.getQueryData<StaffingUnit[]>(peopleKeys.staffingUnits)).filter(Boolean);

async function cacheUnits(change: (units: StaffingUnit[]) => StaffingUnit[]) {
  if (queryClient.getQueryData(peopleKeys.staffingUnits) === undefined) return;
  // A refetch that started before the write would bring the former holders back, and the next
  // assignment frees units by this list.
  await queryClient.cancelQueries({ queryKey: peopleKeys.staffingUnits });
  queryClient.setQueryData(peopleKeys.staffingUnits, change(cachedUnits()));
}

export async function saveUnit(change: Partial<StaffingUnit>) {
  const stored = await upsertStaffingUnit(change);
  if (stored?.id) {
    await cacheUnits((units) =>
      units.some(({ id }) => id === stored.id)
        ? units.map((unit) => (unit.id === stored.id ? stored : unit))
        : [...units, stored],
    );
  }
  return stored;
}

export async function removeUnit(unitId: string) {
  await deleteStaffingUnit(unitId);
  await cacheUnits((units) => units.filter(({ id }) => id !== unitId));
}

/** Puts the employee on the unit and frees every other unit that they hold. */
export async function moveToUnit(userId: string, unitId: string) {
  for (const { id, assignedUserId } of cachedUnits()) {
    if (id !== unitId && assignedUserId === userId) await saveUnit({ id, assignedUserId: null });
  }
  await saveUnit({ id: unitId, assignedUserId: userId });
}

/** An emptied field is left out of its request, so the server keeps the old value. */
export function tellWhatStays<Name extends string>(
  labels: Record<Name, string>,
  changes: Partial<Record<NoInfer<Name>, unknown>>,
  stored: Record<NoInfer<Name>, unknown>,
) {
  const kept = (Object.keys(labels) as Name[]).filter((name) => {
    const typed = changes[name];
    return typeof typed === 'string' && !typed.trim() && stored[name];
  });
  if (kept.length === 0) return;
  notifyInfo(`Прежнее значение осталось: ${kept.map((name) => labels[name]).join(', ')}`);
}
