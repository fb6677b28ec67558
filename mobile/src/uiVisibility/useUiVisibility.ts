import { getTrainingModuleEnabled, getUsageMode } from '@/access/companySettings';
import { patchUiDisplayPreferences } from '@/api/uiPreferencesApi';
import { cacheRecord } from '@/data/cacheRecord';
import { useAction } from '@/data/useAction';
import { queryClient } from '@/lib/queryClient';
import { type AuthProfile, profileQuery, useAuthProfile } from '@/session/useAuthProfile';
import {
  buildEffectiveCatalog,
  type EffectiveCatalog,
  EMPTY_UI_DISPLAY_PREFERENCES,
  isBlockVisible,
  isNavVisible,
  type UiDisplayPreferences,
} from '@/uiPreferences';

const EMPTY_CATALOG: EffectiveCatalog = { nav: [], pages: [] };

const catalogOf = (profile: AuthProfile | null): EffectiveCatalog =>
  profile
    ? buildEffectiveCatalog({
        role: profile.roleInCompany,
        moduleAccess: profile.currentModuleAccess,
        usageMode: getUsageMode(profile.companySettings),
        isOwnerOrAdmin: profile.isOwnerOrAdmin,
        isManagerOrAbove: profile.isManagerOrAbove,
        trainingModuleEnabled: getTrainingModuleEnabled(profile.companySettings),
      })
    : EMPTY_CATALOG;

/** Stored preferences may have any shape; unreadable ones hide nothing. */
export function readPreferences(
  stored: UiDisplayPreferences | null | undefined,
): UiDisplayPreferences {
  if (!stored) return EMPTY_UI_DISPLAY_PREFERENCES;
  const { hiddenNavKeys, hiddenBlocks, inventoryCatalog } = stored;
  return {
    hiddenNavKeys: Array.isArray(hiddenNavKeys) ? hiddenNavKeys : [],
    hiddenBlocks: hiddenBlocks && typeof hiddenBlocks === 'object' ? hiddenBlocks : {},
    ...(inventoryCatalog && { inventoryCatalog }),
  };
}

/** The read-only half of `useUiVisibility`. */
export function useShownInterface() {
  const { profile } = useAuthProfile();
  const catalog = catalogOf(profile);
  const preferences = readPreferences(profile?.uiDisplayPreferences);
  return {
    preferences,
    catalog,
    navVisible: (key: string) => isNavVisible(preferences, key, catalog.nav),
    blockVisible: (pageKey: string, blockId: string) =>
      isBlockVisible(preferences, pageKey, blockId, catalog.pages),
  };
}

/** The preferences come back with the profile; the cache has them in case that fails. */
export async function savePreferences(patch: Partial<UiDisplayPreferences>) {
  await patchUiDisplayPreferences(patch);
  const stored = queryClient.getQueryData(profileQuery.queryKey)?.uiDisplayPreferences;
  const uiDisplayPreferences = { ...readPreferences(stored), ...patch };
  cacheRecord(['uiPreferences'], { uiDisplayPreferences });
}

export function useUiVisibility() {
  const shown = useShownInterface();
  const save = useAction(savePreferences, { record: ['uiPreferences'], report: 'none' });
  return { ...shown, patchPreferences: save.mutateAsync, isPatching: save.isPending };
}
