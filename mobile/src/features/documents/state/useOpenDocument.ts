import { useEffect, useRef, useState } from 'react';
import type { Document } from '@/api/documentsApi';
import type { Known } from '@/data/useOverwriteGuard';

/** What the caller knows of the document; it shows until the stored one arrives. */
type KnownDocument = Partial<Document> & { id: string };

/**
 * Text that was typed elsewhere, with what its user has seen of the stored one, and what a save without
 * a response may have made of that.
 */
export type TypedText = { content: string; known: Known; unanswered: { content?: string } | null };

type Opened = { document: KnownDocument; typed?: TypedText };

export type OpenDocument = ReturnType<typeof useOpenDocument>;

/** Which document the editor shows. */
export function useOpenDocument() {
  const [opened, setOpened] = useState<Opened | null>(null);
  const editDocId = opened?.document.id ?? null;
  const shownId = useRef<string | null>(null);
  useEffect(() => {
    shownId.current = editDocId;
    return () => {
      shownId.current = null;
    };
  }, [editDocId]);
  return {
    opened,
    editDocId,
    /** For the end of a request: by then the user may have left the document. */
    isStillOpen: (documentId: string) => shownId.current === documentId,
    openEditDoc: (document: KnownDocument, typed?: TypedText) => setOpened({ document, typed }),
    /** An action that ends late must not close another document. */
    closeEditDoc: (documentId: string) =>
      setOpened((now) => (now?.document.id === documentId ? null : now)),
  };
}
