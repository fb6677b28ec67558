import { useRef } from 'react';
import { NoAccess } from '@/components/access/NoAccess';
import { useSectionOpen } from '@/components/layout/useSectionOpen';
import { Page } from '@/components/page/Page';
import type { PageHandle } from '@/components/page/PageScroller';
import { useScrollOnPageTurn } from '@/components/page/useScrollOnPageTurn';
import { useRefetchOnFocus } from '@/navigation/useRefetchOnFocus';
import { peopleKeys } from '../peopleKeys';
import { usePeopleDirectory } from '../usePeopleDirectory';
import { appealsList } from './appealsList';
import { OrgChartSection } from './OrgChartSection';
import { PayrollSection } from './PayrollSection';
import { ProfilesSection } from './ProfilesSection';
import { TargetsSection } from './TargetsSection';
import { useCompanyAppeals } from './useCompanyAppeals';

const REFETCHED_ON_FOCUS = [
  peopleKeys.profiles,
  peopleKeys.appeals,
  peopleKeys.appealsAnalytics,
  peopleKeys.instructions,
  // Wages that a colleague has paid meanwhile would be paid twice.
  peopleKeys.allPayrollEntries,
  peopleKeys.payrollReport,
  ...peopleKeys.marks,
];

/** Each section holds its own state above its folding card, so folding it loses nothing. */
export function PeopleCompanyManageView() {
  const s = usePeopleDirectory(false);
  useRefetchOnFocus(REFETCHED_ON_FOCUS);
  const appealsOpen = useSectionOpen('company-employees-appeals');
  const appeals = useCompanyAppeals(s.isManagerOrAbove && appealsOpen.isOpen, s.isOwnerOrAdmin);
  const page = useRef<PageHandle>(null);
  useScrollOnPageTurn(page, 'appeals', appeals.companyAppealsOffset);
  if (!s.isManagerOrAbove) return <NoAccess text="Раздел управления сотрудниками недоступен." />;
  return (
    <Page
      ref={page}
      lists={[appealsList(appeals, appealsOpen)]}
      footer={
        <>
          <TargetsSection s={s} />
          <OrgChartSection s={s} />
          <ProfilesSection s={s} />
          <PayrollSection s={s} />
        </>
      }
    />
  );
}
