import type { RoleInCompany } from '@/access/moduleAccess';
import {
  type EmployeeProfile,
  type EmployeeProfileChange,
  patchMemberAccess,
  type StaffingUnit,
  upsertEmployeeProfile,
  upsertStaffingUnit,
} from '@/api/peopleApi';
import { queryClient } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { peopleKeys } from './peopleKeys';

// Forms are filled from the cached lists. Each write goes into its list at once, or after a failed
// refetch the next save would send the old values back.

function cacheProfile(userId: string, change: Partial<EmployeeProfile>) {
  queryClient.setQueryData<EmployeeProfile[]>(peopleKeys.profiles, (profiles) =>
    profiles?.map((one) => (String(one?.userId) === userId ? { ...one, ...change } : one)),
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
  if (stored?.userId) queryClient.setQueryData(peopleKeys.memberAccess(userId), stored);
  return stored;
}

export function cachedUnits() {
  const units = queryClient.getQueryData<StaffingUnit[]>(peopleKeys.staffingUnits);
  return Array.isArray(units) ? units : [];
}

export async function saveUnit(change: Partial<StaffingUnit>) {
  const stored = await upsertStaffingUnit(change);
  const units = cachedUnits();
  if (stored?.id && units.length > 0) {
    queryClient.setQueryData(
      peopleKeys.staffingUnits,
      change.id ? units.map((unit) => (unit.id === stored.id ? stored : unit)) : [...units, stored],
    );
  }
  return stored;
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
