import { queryOptions } from '@tanstack/react-query';
import {
  getPresentation,
  getPresentationStructure,
  type PresentationLinks,
} from '@/api/presentationsApi';
import { isNotFound } from '@/lib/isNotFound';

const ofOne = (name: string) => (id: string) => ['presentations', name, id];

export const presentationKeys = {
  lists: ['presentations', 'mobile-list'],
  list: (search: string, status: string) => ['presentations', 'mobile-list', search, status],
  entity: ({ crmContactId, counterpartyId, projectId, taskId }: Partial<PresentationLinks>) => [
    'presentations',
    'entity',
    crmContactId,
    counterpartyId,
    projectId,
    taskId,
  ],
  catalog: ['presentations', 'mobile-design-catalog'],
  files: ofOne('mobile-files'),
  job: ofOne('mobile-job'),
  slides: ofOne('mobile-slides'),
  exports: ofOne('mobile-exports'),
};

/** A structure or a job that has not been made yet is not a failed load. */
export function nullIfMissing(error: unknown) {
  if (isNotFound(error)) return null;
  throw error;
}

/** Not cached: its status chooses the first step of each opening. */
export const presentationQuery = (id: string) =>
  queryOptions({
    queryKey: ['presentations', 'mobile-detail', id],
    queryFn: () => getPresentation(id),
    gcTime: 0,
  });

export const structureQuery = (id: string) =>
  queryOptions({
    queryKey: ['presentations', 'mobile-structure', id],
    queryFn: () => getPresentationStructure(id).catch(nullIfMissing),
  });
