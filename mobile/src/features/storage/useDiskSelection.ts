import { useRef, useState } from 'react';
import { type CompanyFile, type CompanyFileIds, listCompanyFileIds } from '@/api/companyStorageApi';
import { useAction } from '@/data/useAction';
import { AS_ALERT } from '@/lib/errorTexts';

/** Single files in the order they were ticked, or a whole folder with all its pages. */
export type DiskSelection = { ids: readonly string[] } | WholeFolder;

/** With the files that it held when the user chose it. */
export type WholeFolder = { folder: string; listing: CompanyFileIds };

const NOTHING: DiskSelection = { ids: [] };

export const countOf = (selection: DiskSelection) =>
  'ids' in selection ? selection.ids.length : selection.listing.total;

export const isFileSelected = (selection: DiskSelection, id: string) =>
  !('ids' in selection) || selection.ids.includes(id);

export function useDiskSelection(folder: string, files: readonly CompanyFile[]) {
  const [chosen, setSelection] = useState<DiskSelection>(NOTHING);
  // A colleague may have deleted some of them, and only ticks on this page are kept.
  const selection: DiskSelection =
    'ids' in chosen
      ? { ids: chosen.ids.filter((id) => files.some((file) => file.id === id)) }
      : chosen;
  // Counts the user's changes: a listing that was requested before the last one is dropped.
  const changes = useRef(0);
  const isWholeFolder = !('ids' in selection);
  const isActive = isWholeFolder || countOf(selection) > 0;

  const clearSelection = () => {
    changes.current += 1;
    setSelection(NOTHING);
  };

  const toggleFileSelection = (id: string) => {
    changes.current += 1;
    setSelection((before) => {
      const ids = 'ids' in before ? before.ids : files.map((file) => file.id);
      return { ids: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id] };
    });
  };

  const listingM = useAction(
    async () => {
      const requestedAt = changes.current;
      const listing = await listCompanyFileIds({ folder: folder || undefined });
      if (changes.current === requestedAt) setSelection({ folder, listing });
    },
    { ...AS_ALERT, record: ['download', 'fileIds', folder] },
  );
  const toggleSelectAllInFolder = () => (isActive ? clearSelection() : listingM.mutate());

  /** Unticks what has been deleted, and leaves what the user has ticked since. */
  const deselect = (deleted: DiskSelection) =>
    setSelection((now) => {
      if (now === deleted) return NOTHING;
      if (!('ids' in now && 'ids' in deleted)) return now;
      return { ids: now.ids.filter((id) => !deleted.ids.includes(id)) };
    });

  return {
    selection,
    isWholeFolder,
    isActive,
    isListing: listingM.isPending,
    clearSelection,
    toggleFileSelection,
    toggleSelectAllInFolder,
    deselect,
  };
}
