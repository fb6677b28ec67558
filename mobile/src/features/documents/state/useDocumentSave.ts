import { type Document, type DocumentPatch, getDocument, updateDocument } from '@/api/documentsApi';
import { type GuardedForm, useOverwriteGuard } from '@/data/useOverwriteGuard';
import { getDocumentStatusLabel } from '@/format/documentTypeLabels';
import { type DocumentFields, toDocumentFields } from '../documentFields';

const REFUSALS = {
  content: () =>
    'Кто-то уже изменил текст этого документа. Посмотрите его в режиме ознакомления: если сохранить ещё раз, ваш текст заменит его.',
  status: ({ status }: DocumentFields) =>
    `Статус документа уже изменился: «${getDocumentStatusLabel(status)}». Если сохранить ещё раз, он станет таким, как вы выбрали.`,
  signature: () => 'Документ уже подписан. Если сохранить ещё раз, подписанный текст изменится.',
};

/** The signature is guarded like a field that any change of the text empties. */
const toGuarded = (document: Document) => {
  const fields = toDocumentFields(document);
  const isSigned = fields.status === 'signed' || fields.status === 'executed';
  return { ...fields, signature: isSigned ? 'yes' : '' };
};

/** How a form saves the document, whose text or status somebody else may have changed meanwhile. */
export function useDocumentSave(
  id: string,
  shown: Document | undefined,
  form: GuardedForm<DocumentFields>,
) {
  const getChanges = () => {
    const changes = form.getChanges();
    return changes.content === undefined ? changes : { ...changes, signature: '' };
  };
  const guarded = { store: form.store, getChanges };
  const guard = useOverwriteGuard(guarded, shown && toGuarded(shown), REFUSALS);
  return {
    read: async () => {
      const stored = await getDocument(id);
      guard.check(toGuarded(stored));
      return stored;
    },
    send: (patch: DocumentPatch) => {
      const { content, status } = toDocumentFields(patch);
      guard.addSent({
        content: patch.payload ? content : undefined,
        status: patch.status ? status : undefined,
      });
      return updateDocument(id, patch);
    },
  };
}
