import type { ReactNode } from 'react';
import { getUsageMode, type UsageMode } from '@/access/companySettings';
import type { ModuleKey } from '@/access/moduleAccess';
import { useModuleAccess } from '@/access/useModuleAccess';
import { NoAccess } from '@/components/access/NoAccess';
import { useAuthProfile } from '@/session/useAuthProfile';
import { ModuleRedirect } from './ModuleRedirect';

type ModuleGateProps = {
  /** The usage mode that hides this module, and what the user reads on the way to the dashboard. */
  hiddenIn?: { mode: UsageMode; text: string; title?: string };
  /** The module that the user needs the right to read, or whether they may open it. */
  canRead: ModuleKey | boolean;
  noAccessText: string;
  children: ReactNode;
};

/** Mounts a module only where the company uses it and the user may read it. */
export function ModuleGate({ hiddenIn, canRead, noAccessText, children }: ModuleGateProps) {
  const { profile } = useAuthProfile();
  const { canReadModule } = useModuleAccess();
  if (profile && hiddenIn?.mode === getUsageMode(profile.companySettings)) {
    return (
      <ModuleRedirect
        to="dashboard"
        waiting="Переход на дашборд…"
        title={hiddenIn.title ?? 'Экран недоступен'}
        text={hiddenIn.text}
      />
    );
  }
  const isOpen = typeof canRead === 'string' ? canReadModule(canRead) : canRead;
  return isOpen ? children : <NoAccess text={noAccessText} />;
}
