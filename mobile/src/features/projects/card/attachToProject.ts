import {
  attachFile,
  createDocument,
  deleteDocument,
  documentDownloadUrl,
  listDocuments,
} from '@/api/documentsApi';
import { mayHaveHappened } from '@/data/writes';
import { allPages } from '@/lib/allPages';
import { ApiRequestError } from '@/lib/apiClient';
import type { PickedFile } from '@/lib/multipart';
import { watchSession } from '@/session/watchSession';

/** `key` finds the document that an earlier attempt has made of the file. */
export type WaitingFile = PickedFile & { key: string; wasTried?: boolean };

export const toWaitingFile = (file: PickedFile): WaitingFile => ({
  ...file,
  key: `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`,
});

/** The server's own refusal, which it would repeat. */
export const isRefusal = (failure: unknown) =>
  failure instanceof ApiRequestError && failure.status < 500;

const TYPE = 'project_attachment';

async function findMade(projectId: string, key: string) {
  const { items } = await allPages(100, (page) =>
    listDocuments({ projectId, type: TYPE, ...page }),
  );
  return items.find(({ payload }) => payload?.uploadKey === key);
}

async function hasFile(documentId: string) {
  try {
    const link = await documentDownloadUrl(documentId);
    return Boolean(typeof link === 'string' ? link : link?.url);
  } catch (failure) {
    if (isRefusal(failure)) return false;
    throw failure;
  }
}

/** Makes a document of the file. A second attempt goes on where the first one was cut off. */
export async function attachToProject(projectId: string, { key, wasTried, ...file }: WaitingFile) {
  const made = wasTried ? await findMade(projectId, key) : undefined;
  if (made && (await hasFile(made.id))) return;
  const { id } =
    made ??
    (await createDocument({
      type: TYPE,
      title: file.name || 'Вложение проекта',
      projectId,
      payload: { source: 'project_attachment_upload', uploadKey: key },
    }));
  const sessionEnded = watchSession();
  await attachFile(String(id), file).catch(async (failure: unknown) => {
    // Without a response the file may have arrived, and the next attempt finds out. After the end of
    // the session a success fails too, and the next one would delete the file.
    if (!mayHaveHappened(failure) && !sessionEnded()) await deleteDocument(String(id));
    throw failure;
  });
}
