const all = ['integration'] as const;
const banks = [...all, 'bank-connections'] as const;
const moysklad = [...all, 'moysklad-connections'] as const;

export const integrationQueryKeys = {
  /** The lists of every legal-entity filter. */
  allBankConnections: banks,
  bankConnections: (legalEntityId: string) => [...banks, legalEntityId || 'all'],
  moyskladConnections: (legalEntityId: string) => [...moysklad, legalEntityId || 'all'],
  queueHealth: [...all, 'queue-health'],
  categorizationRules: [...all, 'categorization-rules'],
  syncRuns: [...all, 'sync-runs'],
  companies: ['companies'],
  company: (companyId: string | null) => ['company', companyId],
} as const;
