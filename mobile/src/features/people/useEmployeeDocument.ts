import { getDocument, listDocuments } from '@/api/documentsApi';
import { createOnce } from '@/data/createOnce';
import type { Leaving } from '@/data/leaveForm';
import { outlastConnection } from '@/data/outlastConnection';
import type { Action } from '@/data/useAction';
import { useSignatureGuard } from '@/data/useSignatureGuard';
import { trimmedText } from '@/format/looseValues';
import { asItems } from '@/lib/asItems';
import { askToConfirm } from '@/toast/systemAlert';
import { PEOPLE_DOCS_PAGE_SIZE } from './peopleConstants';

/** Tells the end of the job: the server fills the document itself, or a copy for the employee. */
async function readResult(documentId: string, employeeUserId: string) {
  const [{ payload }, copies] = await Promise.all([
    getDocument(documentId),
    listDocuments({ employeeUserId, limit: PEOPLE_DOCS_PAGE_SIZE }),
  ]);
  const holderId = trimmedText(payload?.employeeUserId);
  if (holderId && holderId !== employeeUserId) {
    throw new Error('Этот документ составлен для другого сотрудника. Выберите шаблон.');
  }
  return [payload?.content, ...asItems(copies).map(({ id }) => id)].join();
}

/** For requests that put an employee's data into a document; an AI may take a while over it. */
export function useEmployeeDocument() {
  const checkSignatures = useSignatureGuard();
  return async <Result>(documentId: string, userId: string, fill: () => Promise<Result>) => {
    const job = async () => {
      await checkSignatures([documentId]);
      return fill();
    };
    // It reads before the job as well, which refuses somebody else's document.
    const result = await outlastConnection(job, () => readResult(documentId, userId));
    return typeof result === 'string' ? null : result;
  };
}

/** The document gets what is stored, which lacks the text that is still typed into `form`. */
export function fillOnce(
  fillM: Pick<Action, 'isUnanswered' | 'mutate'>,
  { hasUnsent }: Pick<Leaving, 'hasUnsent'>,
) {
  const fill = () => createOnce(fillM, fillM.mutate);
  if (!hasUnsent()) return fill();
  askToConfirm(
    'Применить без последних правок?',
    'Есть несохранённые правки. В документ попадут прежние данные.',
    'Применить',
    fill,
  );
}
