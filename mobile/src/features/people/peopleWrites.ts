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

/** Whom this phone has given each unit last. */
const given = new Map<string, { holder: string | null }>();

async function storeUnit(change: Partial<StaffingUnit>) {
  const stored = await upsertStaffingUnit(change);
  if (change.id && change.assignedUserId !== undefined) {
    given.set(change.id, { holder: change.assignedUserId || null });
  }
  if (stored?.id && change.id) cacheRecord(['staffingUnit', stored.id], { ...change, ...stored });
  else if (stored?.id) cacheNew(staffingUnitsQuery.queryKey, stored);
  return stored;
}

const holderOf = (unit: StaffingUnit | undefined) => unit?.assignedUserId || null;

const shownHolderOf = (unitId: string) =>
  holderOf(
    asItems(queryClient.getQueryData(staffingUnitsQuery.queryKey)).find(({ id }) => id === unitId),
  );

/**
 * Call it before the change waits for its turn: a refetch may show a colleague's choice meanwhile. The
 * result tells whom the user counts on: the holder shown by then, or whom this phone has given it since.
 */
export function noteHolder(unitId: string) {
  const [shown, before] = [shownHolderOf(unitId), given.get(unitId)];
  return () => {
    const now = given.get(unitId);
    return now && now !== before ? now.holder : shown;
  };
}

type Noted = ReturnType<typeof noteHolder>;

/**
 * For a form, in which another holder or another unit hides whom a colleague puts there afterwards:
 * `note` is called with the choice.
 */
export function createHolderNotes() {
  const notes = new Map<string, Noted>();
  return {
    note: (unitId: string) => {
      notes.set(unitId, noteHolder(unitId));
    },
    save: <Result>(unitId: string, send: (noted: Noted) => Promise<Result>) =>
      send(notes.get(unitId) ?? noteHolder(unitId)).catch((failure: unknown) => {
        // The user has been told, and may insist.
        if (failure instanceof ChangedMeanwhileError) notes.delete(unitId);
        throw failure;
      }),
  };
}

/**
 * Reads the staffing table before this unit gets another holder. Throws when somebody holds it by now
 * whom the user hasn't seen on it, unless a save without a response has already made it `wanted`. A
 * unit that a colleague has freed takes nobody's place away.
 */
async function readUnits(unitId: string, noted: Noted, wanted: string | null) {
  const units = asItems(await listStaffingUnits());
  const unit = units.find(({ id }) => id === unitId);
  if (!unit) throw new Error('Должность не найдена');
  if (![null, noted(), wanted].includes(holderOf(unit))) {
    cacheRecord(['staffingUnit', unitId], unit);
    throw new ChangedMeanwhileError(
      'Эту должность только что переназначили. Проверьте, кто на ней, и повторите.',
    );
  }
  return { unit, others: units.filter((one) => one !== unit) };
}

export const saveUnit = (change: Partial<StaffingUnit>, noted = noteHolder(change.id ?? '')) =>
  writeInTurn(STAFFING_TABLE, async () => {
    if (change.id && change.assignedUserId !== undefined) {
      await readUnits(change.id, noted, change.assignedUserId);
    }
    return storeUnit(change);
  });

/**
 * Gives the unit and its title to the employee and frees their other ones; with null it only frees
 * this one. `before` is saved first, but not when the unit is refused.
 */
export const assignUnit = (
  unitId: string,
  userId: string | null,
  noted: Noted,
  before?: () => Promise<unknown>,
) =>
  writeInTurn(STAFFING_TABLE, async () => {
    if (before) {
      await readUnits(unitId, noted, userId);
      await before();
    }
    const { unit, others } = await readUnits(unitId, noted, userId);
    for (const other of others) {
      if (userId && holderOf(other) === userId) {
        await storeUnit({ id: other.id, assignedUserId: null });
      }
    }
    await storeUnit({ id: unitId, assignedUserId: userId });
    // Not any sooner: a colleague may have given the unit to somebody else.
    if (userId) await saveProfile({ userId, position: unit.title?.trim() || undefined });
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
