import type { CrmRegistryRow } from '@/api/crmApi';
import { can, router } from '../../core/http';
import { newestFirst, pageOf } from '../../core/lists';
import type { Me } from '../../core/sessions';
import type { Stored } from '../../core/store';
import { counterparties } from '../counterparties';
import { deals } from '../deals/records';
import { projects } from '../projects';
import { proposals } from '../proposals/records';
import { type Contact, crmContacts, crmDealLinks, crmStages } from './records';

const newestProposal = ({ company }: Me, contactId: string, status: string) =>
  proposals
    .of(company)
    .where('crmContactId', contactId)
    .sort(newestFirst)
    .find((proposal) => proposal.status === status);

function rowOf(contact: Stored<Contact>, me: Me): CrmRegistryRow {
  const { company } = me;
  const { id, name, createdAt, personKind, phone, email } = contact;
  const proposal = newestProposal(me, id, 'sent') ?? newestProposal(me, id, 'draft');
  const dealId = crmDealLinks.of(company).find('contactId', id)?.dealId;
  return {
    id,
    name,
    createdAt,
    personKind,
    phone,
    email,
    proposalStatusSummary: proposal?.status ?? 'none',
    lastProposalAt: proposal?.updatedAt ?? null,
    counterpartyName: counterparties.of(company).get(contact.counterpartyId)?.name ?? null,
    dealName: deals.of(company).get(dealId)?.name ?? null,
    projectName: projects.of(company).get(contact.projectId)?.name ?? null,
    stageName: crmStages.of(company).get(contact.stageId)?.name ?? null,
  };
}

export const leadsRegistry = router();

leadsRegistry.get('/crm/contacts/registry', can('crm'), (c) => {
  const { me } = c.var;
  const { q = '', personKind, stageId, proposalFilter } = c.req.query();
  const words = q.trim().toLowerCase();
  const fitsProposals = (id: string) => {
    if (proposalFilter === 'no_sent') return !newestProposal(me, id, 'sent');
    return !proposalFilter || newestProposal(me, id, proposalFilter.replace('has_', ''));
  };
  const found = crmContacts
    .of(me.company)
    .all()
    .filter(
      (contact) =>
        [contact.name, contact.phone, contact.email].join(' ').toLowerCase().includes(words) &&
        (!personKind || contact.personKind === personKind) &&
        (!stageId || contact.stageId === stageId) &&
        fitsProposals(contact.id),
    );
  const { items, total } = pageOf(c, found.sort(newestFirst));
  return c.json({ items: items.map((contact) => rowOf(contact, me)), total });
});
