import { useRef } from 'react';
import { getDocument } from '@/api/documentsApi';

/**
 * For requests that write the texts of documents anew. The result is called with their ids first, and
 * refuses once when one of them is signed: its text changes only when the user tries again.
 */
export function useSignatureGuard() {
  // Not their titles: many documents are called «Договор».
  const refusedIds = useRef('');
  return async (ids: string[]) => {
    // One that can't be read holds nothing up: the request itself fails, or the rights don't reach it.
    const documents = await Promise.all(
      ids.map(async (id) => ({ ...(await getDocument(id).catch(() => null)), id })),
    );
    const signed = documents.filter(({ status }) => status === 'signed' || status === 'executed');
    const signedIds = signed.map(({ id }) => id).join();
    const isKnown = signedIds === refusedIds.current;
    refusedIds.current = isKnown ? '' : signedIds;
    if (signedIds && !isKnown) {
      const titles = signed.map(({ title }) => `«${title}»`).join(', ');
      throw new Error(`Уже подписано: ${titles}. Если повторить, подписанный текст изменится.`);
    }
  };
}
