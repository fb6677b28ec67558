import { type ImportIssue, patchImportMappings, resolveImportItem } from '@/api/importApi';
import { cacheChange, cacheRecord } from '@/data/cacheRecord';
import type { Leaving } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { asItems } from '@/lib/asItems';
import { notifyInfo } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import type { ImportSessionState } from './useImportSession';

export type ImportReview = ReturnType<typeof useImportReview>;

/** The user's corrections before a commit. Both forms belong to the open session and end with it. */
export function useImportReview({ sessionId, keys, mappings, isStillOpen }: ImportSessionState) {
  const storedTargets: Record<string, string> = Object.fromEntries(
    mappings.map(({ sourceColumn, targetField }) => [sourceColumn, targetField ?? '']),
  );
  const record = ['importSession', sessionId] as const;
  const mappingEdits = useRecordForm({ record, empty: storedTargets });
  const resolveForm = useRecordForm({ record: [...record, 'note'], empty: { resolveNote: '' } });

  /** Neither may wait for a next opening, as a new record does: this session can't be opened again. */
  const typed: Leaving = {
    hasUnsent: () => mappingEdits.hasUnsent() || resolveForm.hasUnsent(),
    reset: () => {
      mappingEdits.reset();
      resolveForm.reset();
    },
  };
  useAskOnBack(typed);

  const patchMappingsM = useAction(
    async (sourceColumn: string) => {
      const save = async (targets: typeof storedTargets) => {
        const targetField = targets[sourceColumn]?.trim() || null;
        await patchImportMappings(sessionId, [{ sourceColumn, targetField }]);
        const id = mappings.find((mapping) => mapping.sourceColumn === sourceColumn)?.id;
        if (id) cacheRecord(['importMapping', id], { targetField });
      };
      await mappingEdits.submit(save, { only: [sourceColumn] });
      if (isStillOpen()) notifyInfo('Мэппинг обновлён');
    },
    { record, errorText: 'Не удалось сохранить мэппинг' },
  );

  const resolveM = useAction(
    async (itemId: string) => {
      await resolveForm.submit(({ resolveNote }) =>
        resolveImportItem(sessionId, itemId, {
          decision: 'resolved',
          resolveIssues: true,
          note: resolveNote.trim() || undefined,
        }),
      );
      // Left until the refetch, it would slide away from under a finger that aims at the next one.
      cacheChange<ImportIssue[]>(keys.issues, (issues) =>
        asItems(issues).filter((issue) => issue.itemId !== itemId),
      );
      if (isStillOpen()) notifyInfo('Строка помечена как решённая');
    },
    {
      record: (itemId) => [...record, itemId],
      changes: ['importSession'],
      errorText: 'Не удалось разрешить',
    },
  );

  return {
    typed,
    mappingEdits,
    /** The next step would go by other target fields than the screen shows. */
    assertMappingsSaved: () => {
      if (mappings.some(({ sourceColumn }) => sourceColumn in mappingEdits.getChanges())) {
        throw new Error('Сначала сохраните изменённые сопоставления.');
      }
    },
    resolveForm,
    patchMappingsM,
    resolveM,
  };
}
