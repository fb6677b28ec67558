import { NoAccess } from '@/components/access/NoAccess';
import { useSectionOpen } from '@/components/layout/useSectionOpen';
import { Page } from '@/components/page/Page';
import { usePeopleDirectory } from '../usePeopleDirectory';
import { appealsList } from './appealsList';
import { OrgChartSection } from './OrgChartSection';
import { PayrollSection } from './PayrollSection';
import { ProfilesSection } from './ProfilesSection';
import { TargetsSection } from './TargetsSection';
import { useCompanyAppeals } from './useCompanyAppeals';

/** Each section holds its own state above its folding card, so folding it loses nothing. */
export function PeopleCompanyManageView() {
  const s = usePeopleDirectory(false);
  const appealsOpen = useSectionOpen('company-employees-appeals');
  const appeals = useCompanyAppeals(s.isManagerOrAbove && appealsOpen.isOpen, s.isOwnerOrAdmin);
  if (!s.isManagerOrAbove) return <NoAccess text="Раздел управления сотрудниками недоступен." />;
  return (
    <Page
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
