// biome-ignore lint/style/noRestrictedImports: saves may overlap, and useAction would refuse the later one.
import { useMutation } from '@tanstack/react-query';
import { getTrainingModuleEnabled, getUsageMode } from '@/access/companySettings';
import { patchUiDisplayPreferences } from '@/api/uiPreferencesApi';
import { cacheChange, queryClient, refresh } from '@/lib/queryClient';
import { type AuthProfile, PROFILE_KEY, useAuthProfile } from '@/session/useAuthProfile';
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
function preferencesOf(profile: AuthProfile | null): UiDisplayPreferences {
  const stored = profile?.uiDisplayPreferences;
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
  const preferences = preferencesOf(profile);
  return {
    preferences,
    catalog,
    navVisible: (key: string) => isNavVisible(preferences, key, catalog.nav),
    blockVisible: (pageKey: string, blockId: string) =>
      isBlockVisible(preferences, pageKey, blockId, catalog.pages),
  };
}

export function useUiVisibility() {
  const shown = useShownInterface();
  const save = useMutation({
    mutationFn: patchUiDisplayPreferences,
    // The new preferences come back with the profile; the cache has them in case that fails.
    onSuccess: (_, patch) => {
      const stored = preferencesOf(queryClient.getQueryData<AuthProfile>(PROFILE_KEY) ?? null);
      cacheChange<AuthProfile>(PROFILE_KEY, { uiDisplayPreferences: { ...stored, ...patch } });
      return refresh(PROFILE_KEY);
    },
  });
  return { ...shown, patchPreferences: save.mutateAsync, isPatching: save.isPending };
}
