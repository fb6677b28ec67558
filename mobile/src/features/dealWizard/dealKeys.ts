export const dealKeys = {
  wizardSources: ['dealWizardSources'],
  counterparty: (id: string) => ['moneyCounterparty', id, 'list'],
} as const;
