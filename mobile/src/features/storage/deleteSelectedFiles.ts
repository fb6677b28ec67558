import { bulkDeleteCompanyFiles } from '@/api/companyStorageApi';
import type { DiskSelection } from './useDiskSelection';

export const BULK_DELETE_CHUNK_SIZE = 200;

function chunksOf(selection: DiskSelection): DiskSelection[] {
  if (!('ids' in selection)) return [selection];
  const chunks = [];
  for (let start = 0; start < selection.ids.length; start += BULK_DELETE_CHUNK_SIZE) {
    chunks.push({ ids: selection.ids.slice(start, start + BULK_DELETE_CHUNK_SIZE) });
  }
  return chunks;
}

/**
 * Sends one request after another and stops at the first that fails. `onSent` follows each. Returns
 * what the server refused to delete, in words.
 */
export async function deleteSelectedFiles(
  selection: DiskSelection,
  onSent: (chunk: DiskSelection) => void,
) {
  let deleted = 0;
  let failed = 0;
  for (const chunk of chunksOf(selection)) {
    const result = await bulkDeleteCompanyFiles(
      'ids' in chunk
        ? { ids: [...chunk.ids] }
        : { folder: chunk.folder || undefined, allInFolder: true },
    );
    deleted += result?.deleted ?? 0;
    failed += result?.failed?.length ?? 0;
    onSent(chunk);
  }
  return failed > 0 ? `Удалено файлов: ${deleted}. Не удалось удалить: ${failed}.` : null;
}
