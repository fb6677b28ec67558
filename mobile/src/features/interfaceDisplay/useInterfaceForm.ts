import { useQuery } from '@tanstack/react-query';
import { fetchUiDisplayPreferences } from '@/api/uiPreferencesApi';
import { useAction } from '@/data/useAction';
import { useFormChanged, useFormValue, useRecordForm } from '@/data/useRecordForm';
import { profileQuery } from '@/session/useAuthProfile';
import {
  type EffectivePage,
  listInterfaceEditorNavItems,
  type UiDisplayPreferences,
} from '@/uiPreferences';
import {
  readPreferences,
  savePreferences,
  useShownInterface,
} from '@/uiVisibility/useUiVisibility';

/** All but the first: something has to stay. */
const allButFirst = (ids: string[]) => ids.slice(1);

const toggled = (hidden: readonly string[], id: string, shown: boolean) => {
  const others = hidden.filter((one) => one !== id);
  return shown ? others : [...others, id];
};

/** Always in the same order, or hiding an entry again would look like a change. */
const sorted = (ids: readonly string[]) => [...ids].sort();

/** A page that shows all its blocks is left out. */
function withHidden(blocks: Record<string, string[]>, pageKey: string, hidden: string[]) {
  const { [pageKey]: _, ...others } = blocks;
  return hidden.length > 0 ? { ...others, [pageKey]: hidden } : others;
}

type Hidden = { hiddenNavKeys: string[]; hiddenBlocks: Record<string, string[]> };

const NOTHING_HIDDEN: Hidden = { hiddenNavKeys: [], hiddenBlocks: {} };

const toFields = ({ hiddenNavKeys, hiddenBlocks }: UiDisplayPreferences): Hidden => ({
  hiddenNavKeys: sorted(hiddenNavKeys),
  hiddenBlocks: Object.fromEntries(
    Object.entries(hiddenBlocks)
      // Stored preferences may have any shape.
      .filter(([, hidden]) => Array.isArray(hidden))
      .map(([pageKey, hidden]) => [pageKey, sorted(hidden)]),
  ),
});

/** Beside what other screens keep in the preferences. */
const MENU = ['uiPreferences', 'menu'] as const;

const readStored = () => fetchUiDisplayPreferences().then(readPreferences);

/** The menu entries and page blocks that the user wants hidden. */
export function useInterfaceForm() {
  const { data: profile, dataUpdatedAt } = useQuery(profileQuery);
  const { preferences, catalog } = useShownInterface();
  const form = useRecordForm({
    record: MENU,
    query: { data: profile ? preferences : undefined, dataUpdatedAt },
    toFields,
    empty: NOTHING_HIDDEN,
  });
  const hiddenNavKeys = useFormValue(form, 'hiddenNavKeys');
  const hiddenBlocks = useFormValue(form, 'hiddenBlocks');
  const isChanged = useFormChanged(form);
  // After a failure the button stays highlighted, as there is still something to save.
  const saveM = useAction(() => form.saveAll(readStored, toFields, savePreferences), {
    record: MENU,
    report: 'none',
  });

  const entries = listInterfaceEditorNavItems(catalog.nav);
  const configurable = entries.filter((entry) => !entry.navMenuLocked);

  const hideEntries = (hide: (hidden: string[]) => string[]) =>
    form.set({ hiddenNavKeys: sorted(hide(hiddenNavKeys)) });

  const hideBlocks = (pageKey: string, hide: (hidden: string[]) => string[]) =>
    form.set({
      hiddenBlocks: withHidden(hiddenBlocks, pageKey, sorted(hide(hiddenBlocks[pageKey] ?? []))),
    });

  return {
    pages: catalog.pages,
    configurable,
    locked: entries.filter((entry) => entry.navMenuLocked),
    isEntryShown: (key: string) => !hiddenNavKeys.includes(key),
    isBlockShown: (pageKey: string, blockId: string) => !hiddenBlocks[pageKey]?.includes(blockId),

    showEntry: (key: string, shown: boolean) =>
      hideEntries((hidden) => toggled(hidden, key, shown)),
    showAllEntries: () => hideEntries(() => []),
    hideMostEntries: () => {
      if (configurable.length > 1)
        hideEntries(() => allButFirst(configurable.map(({ key }) => key)));
    },

    showBlock: (pageKey: string, blockId: string, shown: boolean) =>
      hideBlocks(pageKey, (hidden) => toggled(hidden, blockId, shown)),
    showAllBlocks: (pageKey: string) => hideBlocks(pageKey, () => []),
    hideMostBlocks: ({ pageKey, blocks }: EffectivePage) => {
      if (blocks.length > 1) {
        hideBlocks(pageKey, () => allButFirst(blocks.map(({ blockId }) => blockId)));
      }
    },

    showEverything: () => form.set(NOTHING_HIDDEN),
    isChanged,
    saveM,
  };
}
