export const dealKeys = {
  wizardSources: ['dealWizardSources'],
  counterparty: (id: string) => ['moneyCounterparty', id],
} as const;
