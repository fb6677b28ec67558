import type { DocumentRegistryScope } from '@/api/documentsApi';

export type DocumentsPageView =
  | 'documents_registry'
  | 'documents_create'
  | 'documents_templates'
  | 'counterparty_create'
  | 'counterparty_registry'
  | 'employees_registry'
  | 'projects_registry'
  | 'deals_registry'
  | 'leads_registry';

/** What is not given keeps its value. */
export type ViewOptions = {
  hr?: boolean;
  scope?: DocumentRegistryScope;
  registryCp?: string;
  dealCp?: string;
};

const VIEW_BY_OPEN = new Map<string, DocumentsPageView>([
  ['cp-create', 'counterparty_create'],
  ['cp-registry', 'counterparty_registry'],
  ['doc-create', 'documents_create'],
  ['doc-create-hr', 'documents_create'],
  ['employees-registry', 'employees_registry'],
  ['projects-registry', 'projects_registry'],
  ['deals-registry', 'deals_registry'],
  ['leads-registry', 'leads_registry'],
]);

const SCOPE_BY_OPEN = new Map<string, DocumentRegistryScope>([
  ['doc-create-hr', 'hr'],
  ['doc-registry-hr', 'hr'],
  ['doc-registry-counterparty', 'counterparty'],
]);

/** Where the route parameter `open` leads. An unknown value opens the general registry. */
export const applyOpenToView = (open: string, counterpartyId = '') => ({
  view: VIEW_BY_OPEN.get(open) ?? 'documents_registry',
  hrHint: open === 'doc-create-hr',
  docsScope: SCOPE_BY_OPEN.get(open) ?? 'general',
  registryCp: open === 'doc-registry-counterparty' ? counterpartyId.trim() : '',
  dealCp: open === 'deals-registry' ? counterpartyId.trim() : '',
});
