import type { Area } from '../core/area';
import { byText } from '../core/lists';
import { resource } from '../core/resource';
import { Collection } from '../core/store';

export type Counterparty = {
  name: string;
  type: 'client' | 'supplier' | 'partner';
  inn: string | null;
  legalAddress: string | null;
  legalEntityId: string | null;
  bankDetails: Record<string, string> | null;
  contactInfo: Record<string, string> | null;
};

export const counterparties = new Collection<Counterparty>();

const counterpartyRow = resource(counterparties)({
  path: '/money/counterparties',
  module: ['finance', 'deals', 'directories', 'documents', 'crm'],
  readableByAll: true,
  entityType: 'counterparty',
  answer: 'list',
  equal: ['type'],
  listed: ({ legalEntityId }, asked) =>
    !asked.legalEntityId ||
    legalEntityId === asked.legalEntityId ||
    (asked.includeUnbound === '1' && !legalEntityId),
  search: ['name', 'inn'],
  sort: byText(({ name }) => name),
  required: { name: 'Укажите название контрагента.' },
  defaults: () => ({
    type: 'client',
    inn: null,
    legalAddress: null,
    legalEntityId: null,
    bankDetails: null,
    contactInfo: null,
  }),
});

export const counterpartiesArea: Area = { routes: [counterpartyRow] };
