import { queryOptions } from '@tanstack/react-query';
import { getDocument } from '@/api/documentsApi';

/** For editing: each opening starts from what is stored by then, never from an earlier visit. */
export const documentQuery = (id: string) =>
  queryOptions({
    queryKey: ['document', id],
    queryFn: () => getDocument(id),
    enabled: id !== '',
    staleTime: 0,
    gcTime: 0,
  });

export const documentKeys = {
  registry: (filter: object) => ['documents', 'registry', filter],
  search: (text: string) => ['documentsSearch', text],
  expiring: (horizon: string) => ['documentsExpiring', horizon],
  copyCandidates: ['documentsCopyCandidates'],
  versions: (id: string | null) => ['documentVersions', id],
  workflow: (id: string | null) => ['documentWorkflow', id],
  familiarize: (id: string | null) => ['documentFamiliarize', id],
  tasksToLink: ['tasks', 'docEdit'],
  operationsToLink: (...filter: string[]) => ['docOperationsForLink', ...filter],
  templates: (type: string) => ['documentsTemplates', type],
  catalog: (type: string) => ['documentsTemplatesCatalog', type],
  template: (id: string | null) => ['documentTemplate', id],
  samples: ['documentsTemplateSamples'],
  counterpartyDeals: (id: string | null) => ['moneyDealsByCounterparty', id],
  projectsRegistry: ['projects', 'registry', 'documents'],
};
