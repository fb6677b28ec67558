import { useEffect, useEffectEvent, useRef } from 'react';
import { type Document, type DocumentPatch, getDocument, updateDocument } from '@/api/documentsApi';
import { ChangedMeanwhileError } from '@/data/layOver';
import { toDocumentFields } from '../documentFields';

const TEXT_CHANGED =
  'Кто-то уже изменил текст этого документа. Посмотрите его в режиме ознакомления: если сохранить ещё раз, ваш текст заменит его.';

const textOf = (document: DocumentPatch) => toDocumentFields(document).content;

/**
 * How a form saves the document. Two versions of a long text can't be laid over each other, so the
 * first save over a text that somebody else has written since the user began theirs is refused.
 */
export function useTextSave(
  id: string,
  shown: Document | undefined,
  getChanges: () => { content?: string },
) {
  // What the user began from, what they have sent, and what they were told of.
  const known = useRef({ id: '', texts: new Set<string>() });
  const isEdited = () => getChanges().content !== undefined;
  const follow = useEffectEvent((document: Document) => {
    if (known.current.id === document.id && isEdited()) return;
    known.current = { id: document.id, texts: new Set([textOf(document)]) };
  });
  useEffect(() => {
    if (shown) follow(shown);
  }, [shown]);

  return {
    read: async () => {
      const { texts } = known.current;
      const stored = await getDocument(id);
      const isNews = !texts.has(textOf(stored)) && getChanges().content !== textOf(stored);
      texts.add(textOf(stored));
      if (isNews && isEdited()) throw new ChangedMeanwhileError(TEXT_CHANGED);
      return stored;
    },
    send: (patch: DocumentPatch) => {
      // Also when the response is lost, this text is nobody else's.
      if (patch.payload) known.current.texts.add(textOf(patch));
      return updateDocument(id, patch);
    },
  };
}
