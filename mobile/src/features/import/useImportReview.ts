import { type ImportPreview, patchImportMappings, resolveImportItem } from '@/api/importApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { queryClient, refresh } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import type { ImportSessionState } from './useImportSession';

/** The user's corrections before a commit. Both forms belong to the open session and end with it. */
export function useImportReview({ sessionId, keys, mappings, isStillOpen }: ImportSessionState) {
  const storedTargets: Record<string, string> = Object.fromEntries(
    mappings.map(({ sourceColumn, targetField }) => [sourceColumn, targetField ?? '']),
  );
  const mappingEdits = useRecordForm({ key: sessionId, empty: storedTargets });
  const resolveForm = useRecordForm({ key: sessionId, empty: { resolveNote: '' } });

  const patchMappingsM = useAction(
    async (sourceColumn: string) => {
      await mappingEdits.submit(async (targets) => {
        const targetField = targets[sourceColumn]?.trim() || null;
        await patchImportMappings(sessionId, [{ sourceColumn, targetField }]);
        // The field shows the saved value even if the refetch fails.
        queryClient.setQueryData<ImportPreview>(keys.preview, (preview) => ({
          ...preview,
          mappings: preview?.mappings?.map((mapping) =>
            mapping.sourceColumn === sourceColumn ? { ...mapping, targetField } : mapping,
          ),
        }));
      });
      if (!isStillOpen()) return;
      notifyInfo('Мэппинг обновлён');
      await refresh(keys.preview);
    },
    { subject: sessionId, errorText: 'Не удалось сохранить мэппинг' },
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
      if (!isStillOpen()) return;
      notifyInfo('Строка помечена как решённая');
      await refresh(keys.preview, keys.issues);
    },
    { subject: sessionId, rowId: (itemId) => itemId, errorText: 'Не удалось разрешить' },
  );

  return { mappingEdits, resolveForm, patchMappingsM, resolveM };
}
