import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';
import { formOfFiles } from '@/lib/multipart';

export type OnecBatchStatus = 'uploaded' | 'parsed' | 'applied' | 'failed';

export type OnecBatch = {
  id: string;
  status: OnecBatchStatus;
  sourceName: string;
  encoding?: string | null;
  summaryJson?: { products?: number | null; offers?: number | null } | null;
};

export type OnecSyncMode = 'delta' | 'full';

export const listOnecBatches = (limit = 50) =>
  apiRequest<OnecBatch[]>(withQuery('/integrations/1c/batches', query({ limit }, 'limit')), 'GET');

export const uploadOnecXml = (body: { sourceName: string; xml: string }) =>
  apiRequest<{ batchId: string }>('/integrations/1c/upload', 'POST', body);

export function uploadOnecXmlFile(uri: string, name?: string | null) {
  const sourceName = name?.trim() || 'upload.xml';
  const fileName = sourceName.endsWith('.xml') ? sourceName : `${sourceName}.xml`;
  return apiPostForm<{ batchId: string }>(
    '/integrations/1c/upload',
    formOfFiles('file', { uri, name: fileName, type: 'application/xml' }).append(
      'sourceName',
      sourceName,
    ),
  );
}

export const syncOnecBatch = (batchId: string, mode: OnecSyncMode = 'delta') =>
  apiRequest('/integrations/1c/sync', 'POST', { batchId, mode });
