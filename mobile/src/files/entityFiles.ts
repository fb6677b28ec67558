import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';

/** The entity that files are attached to. */
export type FileOwner = { entityType: string; entityId: string };

export type EntityFile = {
  id: string;
  name: string;
  sizeBytes: number;
  createdAt: string;
  authorName?: string | null;
  /** How far the AI has read the file. */
  aiStatus: 'pending' | 'ready' | 'failed';
};

const ownerQuery = (owner: FileOwner) => query(owner, 'entityType', 'entityId');

export const entityFilesKey = ({ entityType, entityId }: FileOwner) => [
  'entity-files',
  entityType,
  entityId,
];

export const listEntityFiles = (owner: FileOwner) =>
  apiRequest<EntityFile[]>(withQuery('/entity-files', ownerQuery(owner)), 'GET');

export const uploadEntityFile = (owner: FileOwner, file: PickedFile) =>
  apiPostForm(withQuery('/entity-files/upload', ownerQuery(owner)), formOfFiles('file', file));

export const entityFileDownloadUrl = (fileId: string) =>
  apiRequest<{ url: string }>(path`/entity-files/${fileId}/download`, 'GET');

export const deleteEntityFile = (fileId: string) =>
  apiRequest(path`/entity-files/${fileId}`, 'DELETE');

const KB = 1024;
const MB = 1024 * KB;

export function fmtSize(bytes: number): string {
  if (bytes < KB) return `${bytes} Б`;
  if (bytes < MB) return `${Math.round(bytes / KB)} КБ`;
  return `${(bytes / MB).toFixed(1)} МБ`;
}
