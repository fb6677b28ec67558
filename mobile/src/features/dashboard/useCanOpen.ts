import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { useShownInterface } from '@/uiVisibility/useUiVisibility';

/** Without the right, or in a usage mode without the module, a link would only lead to a notice. */
export function useCanOpen() {
  const { catalog } = useShownInterface();
  return (module: ModuleRouteKey) => catalog.nav.some(({ key }) => key === module);
}
