import { isMobileCardPageExcluded } from '@/uiPreferences';
import {
  MobilePageCardProvider,
  type PageCardProviderProps,
} from '@/uiVisibility/MobilePageCardProvider';

/**
 * The card state of a `Page`, lifted above it: for a screen whose state hook or modals read the
 * shown block (`useBlockShown`) or choose it (`useMobilePageCardContextOptional`).
 */
export function PageCardScope(props: Omit<PageCardProviderProps, 'enabled'>) {
  const { pageKey } = props;
  return (
    <MobilePageCardProvider key={pageKey} {...props} enabled={!isMobileCardPageExcluded(pageKey)} />
  );
}
