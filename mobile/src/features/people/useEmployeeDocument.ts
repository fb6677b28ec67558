import { getDocument, listDocuments } from '@/api/documentsApi';
import { outlastConnection } from '@/data/outlastConnection';
import { useSignatureGuard } from '@/data/useSignatureGuard';
import { trimmedText } from '@/format/looseValues';
import { asItems } from '@/lib/asItems';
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
