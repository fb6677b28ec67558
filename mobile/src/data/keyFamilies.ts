import type { QueryKey } from '@tanstack/react-query';

/**
 * For each entity, the prefixes of all query keys that show it, in whichever module. A query that
 * shows an entity under a new prefix gets a line here.
 */
// biome-ignore format: one key per line keeps merges free of conflicts
export const keyFamilies = {
  account: [
    ['moneyAccounts'],
    ['moneyBalances'],
    ['dashboardBalance'],
    ['cashLocations'],
  ],
  article: [
    ['moneyItems'],
    ['moneyOperations'],
    ['moneyItemDrilldown'],
    ['moneyBalances'],
    ['dashboardBalance'],
    ['dashboard'],
    ['integration', 'categorization-rules'],
  ],
  cashShift: [
    ['myCashShift'],
    ['cashLocations'],
    ['moneyOperations'],
  ],
  company: [
    ['companies'],
    ['company'],
    ['profile'],
  ],
  contact: [
    ['reports', 'crm_funnel'],
    ['crm'],
    ['crmContacts'],
    ['crmPipelines'],
  ],
  counterparty: [
    ['dashboard'],
    ['moneyCounterparties'],
    ['moneyCounterparty'],
    ['inventory', 'shipments'],
    ['deals'],
  ],
  deal: [
    ['reports', 'deals'],
    ['deals'],
    ['moneyDealsByCounterparty'],
    ['moneyDealDocuments'],
    ['money', 'deals'],
    ['dealWizardSources'],
    ['documents'],
    ['document'],
    ['crm'],
    ['dashboard'],
  ],
  document: [
    ['dashboard'],
    ['documents'],
    ['document'],
    ['documentsSearch'],
    ['documentsExpiring'],
    ['documentsCopyCandidates'],
    ['documentVersions'],
    ['documentWorkflow'],
    ['documentFamiliarize'],
    ['moneyDealDocuments'],
    ['dealWizardSources'],
    ['peopleDocuments'],
    ['businessPlanDocuments'],
  ],
  documentTemplate: [
    ['documentsTemplates'],
    ['documentsTemplatesCatalog'],
    ['dealWizardSources'],
    ['inventory', 'shipment-document-templates'],
  ],
  employee: [
    ['reports', 'employees'],
    ['dashboard'],
    ['employeeProfiles'],
    ['myProfile'],
    ['myInstructionCompliance'],
    ['instructionCompliance'],
    ['training', 'my-sections'],
    ['staffingUnits'],
    ['subordinates'],
    ['evaluationRegistryRows'],
    ['officeTimesheetRows'],
  ],
  file: [
    ['entity-files'],
    ['company', 'files'],
    ['company', 'storage'],
  ],
  legalEntity: [
    ['legalEntities'],
  ],
  message: [
    ['comm-inbox'],
    ['comm-threads'],
    ['comm-messages'],
    ['outbound-emails'],
    ['outbound-emails-unread-count'],
  ],
  operation: [
    ['reports', 'finance'],
    ['moneyOperations'],
    ['moneyItemDrilldown'],
    ['moneyBalances'],
    ['money', 'operations'],
    ['operations'],
    ['docOperationsForLink'],
    ['documentWorkflow'],
    ['projects'],
    ['dashboard'],
    ['dashboardBalance'],
    ['moneyPlanFact'],
  ],
  plan: [
    ['moneyPlan'],
    ['moneyPlanFact'],
    ['dashboard'],
  ],
  presentation: [
    ['presentations'],
  ],
  product: [
    ['inventory'],
    ['marketplace'],
  ],
  project: [
    ['projects'],
    ['crm', 'registry'],
  ],
  proposal: [
    ['proposals'],
    ['crm', 'registry'],
  ],
  shipment: [
    ['inventory', 'shipments'],
    ['inventory', 'balances'],
  ],
  task: [
    ['tasks'],
    ['task'],
    ['taskProcessContext'],
    ['documentWorkflow'],
    ['crm', 'contact'],
    ['crm', 'insights'],
    ['dashboard'],
    ['reports', 'tasks'],
  ],
  timeLog: [
    ['myTimeLogs'],
    ['myTimesheetSummary'],
    ['myEvaluationSummary'],
    ['timeLogsForUser'],
    ['timesheetSummaryForUser'],
    ['officeTimesheetRows'],
    ['evaluationRegistryRows'],
  ],
} satisfies Record<string, QueryKey[]>;

export type Entity = keyof typeof keyFamilies;
