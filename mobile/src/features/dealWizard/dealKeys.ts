import type { QueryKey } from '@tanstack/react-query';
import { queryClient } from '@/lib/queryClient';

export const dealKeys = {
  wizardSources: ['dealWizardSources'],
  /** The stock module changes it under the same key. */
  shipments: (dealId: string) => ['inventory', 'shipments', 'deal', dealId],
  counterparty: (id: string) => ['moneyCounterparties', 'one', id],
} as const;

/** Where deals and their documents are listed: registry, counterparty, contact, documents, figures. */
const LISTS: QueryKey[] = [
  ['deals'],
  ['moneyDealsByCounterparty'],
  ['money', 'deals'],
  ['moneyDealDocuments'],
  ['documents'],
  ['document'],
  ['dashboard'],
  dealKeys.wizardSources,
];

/** Nobody waits for it: the lists stand on other screens. */
export function refreshDeals() {
  for (const queryKey of LISTS) void queryClient.invalidateQueries({ queryKey });
}
