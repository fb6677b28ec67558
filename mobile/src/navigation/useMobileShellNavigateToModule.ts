import { createContext, useContext } from 'react';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';
import { navigateToModule } from './navigateToModule';
import { pushModule } from './pushModule';

export type OpenModule = (
  screen: ModuleRouteKey,
  params?: ModuleRouteParams,
  /** `push` adds a screen even for the focused module or the dashboard. */
  options?: { push?: boolean },
) => void;

export const openModule: OpenModule = (screen, params, options) => {
  if (options?.push) pushModule(screen, params);
  else navigateToModule(screen, params);
};

/** The shell provides a version that also closes its overlays; tests provide a spy. */
export const MobileShellNavigateContext = createContext(openModule);

/**
 * The way for features to open a module. It does not depend on the caller's navigator, so it also
 * works inside a modal, a shell overlay or a section hosted by another module.
 */
export const useMobileShellNavigateToModule = () => useContext(MobileShellNavigateContext);
