import Building2 from 'lucide-react-native/icons/building-2';
import CircleUser from 'lucide-react-native/icons/circle-user';
import FileText from 'lucide-react-native/icons/file-text';
import GraduationCap from 'lucide-react-native/icons/graduation-cap';
import HardDrive from 'lucide-react-native/icons/hard-drive';
import Landmark from 'lucide-react-native/icons/landmark';
import LayoutTemplate from 'lucide-react-native/icons/layout-template';
import Mail from 'lucide-react-native/icons/mail';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import Phone from 'lucide-react-native/icons/phone';
import Send from 'lucide-react-native/icons/send';
import Settings from 'lucide-react-native/icons/settings';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import Target from 'lucide-react-native/icons/target';
import UserPlus from 'lucide-react-native/icons/user-plus';
import { type ReactNode, useRef } from 'react';
import { lazyScreen } from '@/components/layout/lazyScreen';
import { Page } from '@/components/page/Page';
import type { PageHandle } from '@/components/page/PageScroller';
import { CompanyStorageSectionMobile } from '@/features/storage/CompanyStorageSectionMobile';
import { KeptTab, type KeptValues } from '@/navigation/KeptTab';
import type { AuthProfile } from '@/session/useAuthProfile';
import { MobilePageCardShell, UiBlock } from '@/uiVisibility';
import { CompaniesBlock } from './CompaniesBlock';
import { InvitationsBlock } from './invitations/InvitationsBlock';
import { LegalEntitiesBlock } from './legal/LegalEntitiesBlock';
import { ProfileBlock } from './ProfileBlock';
import { PersonalDataBlock } from './personalData/PersonalDataBlock';
import { CompanyPlanSectionMobile } from './plan/CompanyPlanSectionMobile';
import { SettingsBlock } from './settings/SettingsBlock';
import { TrainingModuleBlock } from './settings/TrainingModuleBlock';
import type { CompanyScreenState } from './useCompanyScreenState';

const ProposalTemplate = lazyScreen(() =>
  import('@/features/proposals/ProposalTemplateSettingsSectionMobile').then(
    (m) => m.ProposalTemplateSettingsSectionMobile,
  ),
);
const MailSettings = lazyScreen(() =>
  import('@/features/mail/CompanyMailSettingsSectionMobile').then(
    (m) => m.CompanyMailSettingsSectionMobile,
  ),
);
const EmailTemplates = lazyScreen(() =>
  import('@/features/mail/EmailTemplatesSectionMobile').then((m) => m.EmailTemplatesSectionMobile),
);
const TelegramSettings = lazyScreen(() =>
  import('@/features/communications/CompanyTelegramSettingsMobile').then(
    (m) => m.CompanyTelegramSettingsMobile,
  ),
);
const MaxSettings = lazyScreen(() =>
  import('@/features/communications/CompanyMaxSettingsMobile').then(
    (m) => m.CompanyMaxSettingsMobile,
  ),
);
const TelephonySettings = lazyScreen(() =>
  import('@/features/communications/CompanyTelephonySettingsMobile').then(
    (m) => m.CompanyTelephonySettingsMobile,
  ),
);

const TILE_ICONS = {
  profile: CircleUser,
  companies: Building2,
  settings: Settings,
  'training-module': GraduationCap,
  'proposal-template': FileText,
  'mail-settings': Mail,
  'messenger-telegram': Send,
  'messenger-max': MessageCircle,
  telephony: Phone,
  'email-templates': LayoutTemplate,
  legal: Landmark,
  invitations: UserPlus,
  '152fz': ShieldCheck,
  storage: HardDrive,
  plan_period: Target,
};

type CompanyBlock = keyof typeof TILE_ICONS;

/** The catalog lists it, but the app has nothing to show there. */
const EMPTY_BLOCKS = ['campaign-roles'];

type CompanyBlocksProps = {
  profile: AuthProfile;
  state: CompanyScreenState;
  /** For the blocks that hold their own forms: a block unmounts when its tile is left. */
  kept: KeptValues;
};

/** The company tab: a grid of tiles, each of which opens one block. */
export function CompanyBlocks({ profile, state, kept }: CompanyBlocksProps) {
  const page = useRef<PageHandle>(null);
  const blocks: Record<CompanyBlock, ReactNode> = {
    profile: <ProfileBlock profile={profile} />,
    companies: <CompaniesBlock state={state.companies} />,
    settings: <SettingsBlock state={state.settings} />,
    'training-module': <TrainingModuleBlock state={state.settings} />,
    'proposal-template': <ProposalTemplate />,
    'mail-settings': <MailSettings />,
    'messenger-telegram': <TelegramSettings />,
    'messenger-max': <MaxSettings />,
    telephony: <TelephonySettings />,
    'email-templates': <EmailTemplates />,
    legal: <LegalEntitiesBlock state={state.legal} />,
    invitations: <InvitationsBlock state={state.invitations} />,
    '152fz': <PersonalDataBlock state={state.personalData} />,
    storage: <CompanyStorageSectionMobile />,
    plan_period: <CompanyPlanSectionMobile profile={profile} />,
  };
  return (
    <Page ref={page}>
      <MobilePageCardShell
        pageKey="company"
        enterCards
        emptyBlocks={EMPTY_BLOCKS}
        tileIcons={TILE_ICONS}
        onEnter={() => page.current?.scrollToTop()}
      >
        {(Object.keys(blocks) as CompanyBlock[]).map((id) => (
          <UiBlock key={id} pageKey="company" blockId={id}>
            <KeptTab values={kept}>{blocks[id]}</KeptTab>
          </UiBlock>
        ))}
      </MobilePageCardShell>
    </Page>
  );
}
