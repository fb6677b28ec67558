import {
  createMemberEditorModuleAccess,
  MODULE_KEYS_MEMBER_EDITOR,
  type ModuleAccessMap,
  ROLES_IN_COMPANY,
  type RoleInCompany,
  sanitizeModuleAccessForMemberEditorSave,
} from '@/access/moduleAccess';
import type { EmployeeProfile, MemberAccess } from '@/api/peopleApi';
import { labelOf } from '@/format/labelOf';

const ROLE_CHIP_LABELS = {
  owner: 'Владелец',
  admin: 'Админ',
  manager: 'Руководитель',
  employee: 'Сотрудник',
  viewer: 'Только чтение',
};

export const roleChipLabel = (role: string) => labelOf(ROLE_CHIP_LABELS, role);

export const roleChips = <Role extends RoleInCompany>(roles: readonly Role[]) =>
  roles.map((id) => ({ id, label: roleChipLabel(id) }));

export const roleOf = (profile: EmployeeProfile | undefined): RoleInCompany =>
  ROLES_IN_COMPANY.find((role) => role === profile?.roleInCompany) ?? 'employee';

/** Owners and administrators have every module by their role. */
export const hasModuleRights = (role: RoleInCompany) =>
  role === 'employee' || role === 'viewer' || role === 'manager';

const NO_ACCESS = Object.fromEntries(
  MODULE_KEYS_MEMBER_EDITOR.map((key) => [key, { read: false, write: false }]),
);

/** A stored map denies each module that it doesn't name. Without one the member has them all. */
export const editableRights = ({
  moduleAccess,
  moduleAccessMeansFull,
}: MemberAccess): ModuleAccessMap =>
  moduleAccess && !moduleAccessMeansFull
    ? { ...NO_ACCESS, ...sanitizeModuleAccessForMemberEditorSave(moduleAccess) }
    : createMemberEditorModuleAccess();

/**
 * One administrator may take a module away while another allows writing in it. Together that would be
 * a right to write without reading.
 */
const withoutBlindWrites = (rights: ModuleAccessMap): ModuleAccessMap =>
  Object.fromEntries(
    Object.entries(rights).map(([key, { read, write }]) => [key, { read, write: read && write }]),
  );

export const accessBody = (roleInCompany: RoleInCompany, rights: ModuleAccessMap) => ({
  roleInCompany,
  moduleAccess: hasModuleRights(roleInCompany)
    ? sanitizeModuleAccessForMemberEditorSave(withoutBlindWrites(rights))
    : undefined,
});
