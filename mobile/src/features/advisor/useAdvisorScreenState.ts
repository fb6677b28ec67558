import { useModuleAccess } from '@/access/useModuleAccess';
import type { MobileNavTarget } from '@/navigation/moduleRoutes';
import { useMobileShellNavigateToModule } from '@/navigation/useMobileShellNavigateToModule';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { useAuthProfile } from '@/session/useAuthProfile';
import { useAdvisorActions } from './state/useAdvisorActions';
import { useAdvisorDialogs } from './state/useAdvisorDialogs';
import { useAdvisorSending } from './state/useAdvisorSending';
import { useDemoGreeting } from './state/useDemoGreeting';

export type AdvisorScreenState = ReturnType<typeof useAdvisorScreenState>;

export function useAdvisorScreenState() {
  const { profile } = useAuthProfile();
  const canWrite = useModuleAccess().canWriteModule('advisor');
  // Opening a module also closes the shell's panel.
  const openModule = useMobileShellNavigateToModule();
  const navigateFromAdvisor = ({ screen, params }: MobileNavTarget) => openModule(screen, params);
  const isActive = useScreenFocused();

  const dialogs = useAdvisorDialogs(isActive);
  const sending = useAdvisorSending(dialogs);
  const actions = useAdvisorActions(dialogs, isActive, navigateFromAdvisor);

  const { dialogsQ, messagesQ, messages } = dialogs;
  const isDemo = profile?.companySettings?.demoMode === true;
  const greeting = useDemoGreeting(isDemo && messages.length === 0);
  const displayedMessages = greeting ? [greeting] : messages;
  const isLoading = messagesQ.isLoading || (dialogsQ.isLoading && !dialogs.isNewDialog);
  const failedQ = [messagesQ, dialogsQ].find(({ isError }) => isError);
  return {
    ...dialogs,
    ...sending,
    ...actions,
    canWrite,
    isDemo,
    userName: profile?.user?.name,
    displayedMessages,
    isLoading,
    failedQ,
    isEmptyDialog:
      displayedMessages.length === 0 && !isLoading && !messagesQ.isError && !sending.isAnswering,
    isBlocked: !canWrite || !dialogs.canWriteCurrent || dialogs.isLimitReached,
  };
}
