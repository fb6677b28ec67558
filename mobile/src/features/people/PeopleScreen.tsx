import { getUsageMode } from '@/access/companySettings';
import { NoAccess } from '@/components/access/NoAccess';
import { ModuleGate } from '@/components/page/ModuleGate';
import { PageCardScope } from '@/components/page/PageCardScope';
import { useAuthProfile } from '@/session/useAuthProfile';
import { PeopleCompanyManageView } from './company/PeopleCompanyManageView';
import { PeoplePage } from './PeoplePage';

const HIDDEN_TEXT = 'В режиме «Только финансы» раздел «Кадры» скрыт.';
const ADMIN_BLOCKS = ['employees', 'staffing', 'eval'];
const MANAGER_BLOCKS = ['member_access', 'member_training', 'timesheet'];

/** Embedded in the company screen it shows the company's HR view, and fills the height it is given. */
export function PeopleScreen({ embedded = false }: { embedded?: boolean }) {
  const { profile } = useAuthProfile();
  if (embedded && getUsageMode(profile?.companySettings) === 'money_only') {
    return <NoAccess text={HIDDEN_TEXT} />;
  }
  const emptyBlocks = [
    ...(profile?.isOwnerOrAdmin ? [] : ADMIN_BLOCKS),
    ...(profile?.isManagerOrAbove ? [] : MANAGER_BLOCKS),
  ];
  return (
    <ModuleGate
      hiddenIn={{ mode: 'money_only', text: `${HIDDEN_TEXT} Открыт дашборд — как в веб-версии.` }}
      canRead="people"
      noAccessText="Нет доступа к разделу «Кадры»."
    >
      {embedded ? (
        <PeopleCompanyManageView />
      ) : (
        <PageCardScope pageKey="people" emptyBlocks={emptyBlocks}>
          <PeoplePage />
        </PageCardScope>
      )}
    </ModuleGate>
  );
}
