import Bell from 'lucide-react-native/icons/bell';
import type { ReactNode } from 'react';
import { useModuleAccess } from '@/access/useModuleAccess';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Card } from '@/components/layout/Card';
import { FailedState } from '@/components/lists/ListState';
import { Page } from '@/components/page/Page';
import { refresh } from '@/lib/queryClient';
import { useMobileShellNavigateToModule } from '@/navigation/useMobileShellNavigateToModule';
import { useRefetchOnFocus } from '@/navigation/useRefetchOnFocus';
import { PROFILE_KEY, useAuthProfile } from '@/session/useAuthProfile';
import type { BlockId } from '@/uiPreferences';
import { UiBlock } from '@/uiVisibility';
import { AcknowledgementsBlock } from './AcknowledgementsBlock';
import { AppealsBlock } from './AppealsBlock';
import { EvaluationBlock } from './EvaluationBlock';
import { MainBlock } from './MainBlock';
import { PayrollBlock } from './PayrollBlock';
import { ProjectsBlock } from './ProjectsBlock';
import { profileKeys } from './profileKeys';
import { TargetsBlock } from './TargetsBlock';
import { TimeClockBlock } from './TimeClockBlock';
import { useMyAppeals } from './useMyAppeals';
import { useAcknowledgement, useNameEditor, useTargetFact } from './useProfileForms';
import { useTimeClock } from './useTimeClock';

const REFETCHED_ON_FOCUS = Object.values(profileKeys);

/** The forms live here, because a hidden block unmounts; each block loads its own data. */
export function ProfileScreen() {
  const { profile, error } = useAuthProfile();
  const canReadProjects = useModuleAccess().canReadModule('projects');
  const openModule = useMobileShellNavigateToModule();
  useRefetchOnFocus(REFETCHED_ON_FOCUS);
  const accountName = profile?.user?.name ?? '';
  const nameEditor = useNameEditor(profile);
  const clock = useTimeClock();
  const ack = useAcknowledgement();
  const appeals = useMyAppeals();
  const fact = useTargetFact();

  if (!profile) {
    return (
      <Page title="Профиль">
        {error ? (
          <FailedState text="Не удалось загрузить профиль." onRetry={() => refresh(PROFILE_KEY)} />
        ) : (
          <AppText tone="textMuted">Загрузка…</AppText>
        )}
      </Page>
    );
  }
  return (
    <Page pageKey="profile" title="Профиль" absentBlocks={canReadProjects ? [] : ['projects']}>
      <Block id="main" label="Профиль">
        <MainBlock accountName={accountName} editor={nameEditor} />
      </Block>
      <Block id="timesheet" label="Табель (отметки)">
        <TimeClockBlock clock={clock} />
      </Block>
      {canReadProjects && (
        <Block id="projects" label="Мои проекты">
          <ProjectsBlock myId={profile.user?.id ?? ''} />
        </Block>
      )}
      <Block id="ack" label="Подтверждение инструкций/документов">
        <AcknowledgementsBlock ack={ack} />
      </Block>
      <UiBlock pageKey="profile" blockId="appeals">
        <AppealsBlock appeals={appeals} profile={profile} />
      </UiBlock>
      <Block id="notifications" label="Уведомления">
        <AppText tone="textSecondary">Push, email, типы событий и режим «Не беспокоить».</AppText>
        <Button
          wide
          variant="outline"
          icon={Bell}
          title="Настройки уведомлений"
          onPress={() => openModule('notificationSettings')}
        />
      </Block>
      <Block id="evaluation" label="Моя оценка эффективности">
        <EvaluationBlock />
      </Block>
      <Block id="payroll" label="Финансы сотрудника">
        <PayrollBlock />
      </Block>
      <UiBlock pageKey="profile" blockId="target_facts">
        <TargetsBlock fact={fact} />
      </UiBlock>
    </Page>
  );
}

function Block({
  id,
  label,
  children,
}: {
  id: BlockId<'profile'>;
  label: string;
  children: ReactNode;
}) {
  return (
    <UiBlock pageKey="profile" blockId={id}>
      <Card label={label}>{children}</Card>
    </UiBlock>
  );
}
