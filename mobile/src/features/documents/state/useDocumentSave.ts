import { type Document, type DocumentPatch, getDocument, updateDocument } from '@/api/documentsApi';
import { ChangedMeanwhileError } from '@/data/layOver';
import { type GuardedForm, useOverwriteGuard } from '@/data/useOverwriteGuard';
import { getDocumentStatusLabel } from '@/format/documentTypeLabels';
import { queryClient } from '@/lib/queryClient';
import { type DocumentFields, toDocumentFields } from '../documentFields';
import { documentQuery } from '../documentKeys';

const REFUSALS = {
  title: 'название документа',
  content: () =>
    'Кто-то уже изменил текст этого документа. Посмотрите его в режиме ознакомления: если сохранить ещё раз, ваш текст заменит его.',
  status: ({ status }: DocumentFields) =>
    `Статус документа уже изменился: «${getDocumentStatusLabel(status)}». Если сохранить ещё раз, он станет таким, как вы выбрали.`,
  signature: () => 'Документ уже подписан. Если сохранить ещё раз, подписанный текст изменится.',
};

/** The signature is guarded like a field that any change of the text empties. */
const toGuarded = (document: Partial<Document>) => {
  const fields = toDocumentFields(document);
  const isSigned = fields.status === 'signed' || fields.status === 'executed';
  return { ...fields, signature: isSigned ? 'yes' : '' };
};

type Guarded = ReturnType<typeof toGuarded>;

/** Nobody signs a text that is not the one on their screen, or was there when they left it. */
export async function readToSign(id: string, lastShown?: string) {
  const document = queryClient.getQueryData(documentQuery(id).queryKey);
  const shown = document ? toDocumentFields(document).content : lastShown;
  const stored = await getDocument(id);
  if (shown !== undefined && shown !== toDocumentFields(stored).content) {
    throw new ChangedMeanwhileError(
      'Текст документа только что изменили. Прочитайте его, прежде чем подписать.',
    );
  }
  return stored;
}

/** How a form saves the document, whose text or status somebody else may have changed meanwhile. */
export function useDocumentSave(
  id: string,
  shown: Document | undefined,
  form: Pick<GuardedForm, 'store'> & { getChanges: () => Partial<DocumentFields> },
) {
  const getChanges = () => {
    const changes = form.getChanges();
    return changes.content === undefined ? changes : { ...changes, signature: '' };
  };
  const guard = useOverwriteGuard<Guarded>(
    { store: form.store, getChanges },
    (name) => shown && toGuarded(shown)[name as keyof Guarded],
    (name) => REFUSALS[name as keyof typeof REFUSALS],
  );
  return {
    /** `only` names the fields that this save sends, where it doesn't send all. */
    read: async (only?: readonly (keyof DocumentFields)[]) => {
      const isSigning = !only && form.getChanges().status === 'signed';
      const stored = await (isSigning ? readToSign(id) : getDocument(id));
      guard.check(toGuarded(stored), guard.typedNames(only));
      return stored;
    },
    send: (patch: DocumentPatch) => {
      const { content, status, signature } = toGuarded(patch);
      const sent = {
        title: patch.title,
        content: patch.payload ? content : undefined,
        status: patch.status ? status : undefined,
        signature,
      };
      return guard.send(sent, () => updateDocument(id, patch));
    },
  };
}
