import { useEffect, useRef, useState } from 'react';
import type { Document } from '@/api/documentsApi';

/** What the caller knows of the document; it shows until the stored one arrives. */
type KnownDocument = Partial<Document> & { id: string };

type Opened = { document: KnownDocument; unsavedText?: string };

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
    openEditDoc: (document: KnownDocument, unsavedText?: string) =>
      setOpened({ document, unsavedText }),
    /** An action that ends late must not close another document. */
    closeEditDoc: (documentId: string) =>
      setOpened((now) => (now?.document.id === documentId ? null : now)),
  };
}
