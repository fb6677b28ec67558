import { createContext, useContext } from 'react';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';

export type NavigateToModule = (name: ModuleRouteKey, params?: ModuleRouteParams) => void;

/** The shell's navigate operation; null outside the shell. */
export const MobileShellNavigateContext = createContext<NavigateToModule | null>(null);

export const useMobileShellNavigateToModule = () => useContext(MobileShellNavigateContext);
