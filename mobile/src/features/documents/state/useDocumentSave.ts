import { useEffect, useEffectEvent, useRef } from 'react';
import { type Document, type DocumentPatch, getDocument, updateDocument } from '@/api/documentsApi';
import { ChangedMeanwhileError } from '@/data/layOver';
import { getDocumentStatusLabel } from '@/format/documentTypeLabels';
import { type DocumentFields, toDocumentFields } from '../documentFields';

/** What a later save must not replace unseen: an hour's work, or a signature. */
const GUARDED = ['content', 'status'] as const;

type Guarded = Pick<DocumentFields, (typeof GUARDED)[number]>;

const refusalOf = (name: keyof Guarded, { status }: Guarded) =>
  name === 'content'
    ? 'Кто-то уже изменил текст этого документа. Посмотрите его в режиме ознакомления: если сохранить ещё раз, ваш текст заменит его.'
    : `Статус документа уже изменился: «${getDocumentStatusLabel(status)}». Если сохранить ещё раз, он станет таким, как вы выбрали.`;

/**
 * How a form saves the document. The first save over a text or a status that somebody else has set
 * since the user began to change it is refused.
 */
export function useDocumentSave(
  id: string,
  shown: Document | undefined,
  getChanges: () => Partial<Guarded>,
) {
  // What the user began from, what they have sent, and what they were told of.
  const known = useRef({ id: '', content: new Set<string>(), status: new Set<string>() });
  const follow = useEffectEvent((document: Document) => {
    const [fields, changes] = [toDocumentFields(document), getChanges()];
    for (const name of GUARDED) {
      if (known.current.id === document.id && changes[name] !== undefined) continue;
      known.current[name] = new Set([fields[name]]);
    }
    known.current.id = document.id;
  });
  useEffect(() => {
    if (shown) follow(shown);
  }, [shown]);

  return {
    read: async () => {
      const stored = await getDocument(id);
      const [fields, changes] = [toDocumentFields(stored), getChanges()];
      const news = GUARDED.filter(
        (name) =>
          changes[name] !== undefined &&
          changes[name] !== fields[name] &&
          !known.current[name].has(fields[name]),
      );
      for (const name of GUARDED) known.current[name].add(fields[name]);
      if (news.length > 0) {
        throw new ChangedMeanwhileError(news.map((name) => refusalOf(name, fields)).join('\n'));
      }
      return stored;
    },
    send: (patch: DocumentPatch) => {
      // Also when the response is lost, these are nobody else's.
      const sent = toDocumentFields(patch);
      if (patch.payload) known.current.content.add(sent.content);
      if (patch.status) known.current.status.add(sent.status);
      return updateDocument(id, patch);
    },
  };
}
