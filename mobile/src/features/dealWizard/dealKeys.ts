export const dealKeys = {
  wizardSources: ['dealWizardSources'],
  /** The inventory module reads and invalidates the same key. */
  shipments: (dealId: string) => ['inventory', 'shipments', 'deal', dealId],
  counterparty: (id: string) => ['moneyCounterparty', id],
} as const;
