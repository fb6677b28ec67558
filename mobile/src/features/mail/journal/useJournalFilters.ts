import { useState } from 'react';
import type { CorrespondenceDirection, CorrespondenceFilter } from '@/api/companyMailApi';
import { useEmployees } from '@/data/directories';
import { useAuthProfile } from '@/session/useAuthProfile';
import { formatMailEmployeeLabel } from '../mailLabels';
import type { JournalEntity } from '../mailQueries';

const CORRESPONDENCE_PAGE_SIZE = 30;

const NO_FILTERS = {
  direction: 'all' as CorrespondenceDirection | 'all',
  from: '',
  to: '',
  scope: 'all' as 'all' | 'mine',
  authorUserId: '',
  mailboxUserId: '',
};

export type JournalFilters = ReturnType<typeof useJournalFilters>;

export function useJournalFilters(entity: JournalEntity) {
  const { profile } = useAuthProfile();
  const isAdmin = profile?.isOwnerOrAdmin ?? false;
  const employees = useEmployees(isAdmin);
  const [values, setValues] = useState(NO_FILTERS);

  const authorUserId = values.scope === 'mine' ? profile?.user?.id : values.authorUserId;
  const filter: CorrespondenceFilter = {
    ...entity,
    direction: values.direction === 'all' ? undefined : values.direction,
    authorUserId: (isAdmin && authorUserId) || undefined,
    mailboxUserId: (isAdmin && values.mailboxUserId) || undefined,
    from: values.from.trim() || undefined,
    to: values.to.trim() || undefined,
  };

  // Any other filter starts again with one page.
  const filterKey = JSON.stringify(filter);
  const [paging, setPaging] = useState({ filterKey, pages: 1 });
  if (paging.filterKey !== filterKey) setPaging({ filterKey, pages: 1 });

  return {
    isAdmin,
    values,
    set: (patch: Partial<typeof NO_FILTERS>) => setValues((old) => ({ ...old, ...patch })),
    request: { ...filter, limit: paging.pages * CORRESPONDENCE_PAGE_SIZE },
    showMore: () => setPaging({ filterKey, pages: paging.pages + 1 }),
    employeesQ: employees.query,
    employeeOptions: employees.items
      .filter((employee) => employee.userId)
      .map((employee) => ({
        id: String(employee.userId),
        label: formatMailEmployeeLabel(employee),
      })),
  };
}
