import { useEmployees } from '@/data/directories';
import { employeeLabel, hasLeft } from '@/format/peopleUtils';
import type { CrmRights } from './useCrmRights';

/** The signed-in user is always among the options, with or without an employee profile. */
export function useCrmEmployees({ canWrite, userId, profile }: CrmRights) {
  const { items, query: employeesQ } = useEmployees(canWrite);
  const listed = (canWrite ? items : [])
    .map((employee) => ({
      id: String(employee.userId ?? '').trim(),
      label: employeeLabel(employee),
      hasLeft: hasLeft(employee),
    }))
    .filter(({ id }) => id !== '');
  const isListed = userId === '' || listed.some(({ id }) => id === userId);
  const me = { id: userId, label: profile?.user?.name || 'Вы', hasLeft: false };
  return { employeesQ, employeeOptions: isListed ? listed : [me, ...listed] };
}

export type CrmEmployees = ReturnType<typeof useCrmEmployees>;
