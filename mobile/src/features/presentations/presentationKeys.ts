import type { PresentationLinks } from '@/api/presentationsApi';

const ofOne = (name: string) => (id: string) => ['presentations', name, id];

export const presentationKeys = {
  lists: ['presentations', 'mobile-list'],
  list: (search: string, status: string) => ['presentations', 'mobile-list', search, status],
  entities: ['presentations', 'entity'],
  entity: ({ crmContactId, counterpartyId, projectId, taskId }: Partial<PresentationLinks>) => [
    'presentations',
    'entity',
    crmContactId,
    counterpartyId,
    projectId,
    taskId,
  ],
  catalog: ['presentations', 'mobile-design-catalog'],
  detail: ofOne('mobile-detail'),
  files: ofOne('mobile-files'),
  structure: ofOne('mobile-structure'),
  job: ofOne('mobile-job'),
  slides: ofOne('mobile-slides'),
  exports: ofOne('mobile-exports'),
};
