import type { EmployeeProfile } from '@/api/peopleApi';
import { employeeLabel } from '@/format/peopleUtils';

export const employeeChoicesOf = (profiles: EmployeeProfile[]) =>
  profiles.map((profile) => ({ id: String(profile.userId), label: employeeLabel(profile) }));
