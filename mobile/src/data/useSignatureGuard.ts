import { useRef } from 'react';
import { getDocument } from '@/api/documentsApi';

/**
 * For requests that write the texts of documents anew. The result is called with their ids first, and
 * refuses once when one of them is signed: its text changes only when the user tries again.
 */
export function useSignatureGuard() {
  const named = useRef('');
  return async (ids: string[]) => {
    // One that can't be read holds nothing up: the request itself fails, or the rights don't reach it.
    const documents = await Promise.all(ids.map((id) => getDocument(id).catch(() => null)));
    const signed = documents
      .filter((one) => one?.status === 'signed' || one?.status === 'executed')
      .map((one) => `«${one?.title}»`)
      .join(', ');
    const isKnown = signed === named.current;
    named.current = isKnown ? '' : signed;
    if (signed && !isKnown) {
      throw new Error(`Уже подписано: ${signed}. Если повторить, подписанный текст изменится.`);
    }
  };
}
