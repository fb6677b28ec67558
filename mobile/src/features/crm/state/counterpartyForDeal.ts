import type { CrmContactDetail } from '@/api/crmApi';
import { createCounterparty, listCounterparties } from '@/api/money/counterparties';
import { asItems } from '@/lib/asItems';

const plain = (name: string | null | undefined) => (name ?? '').trim().toLowerCase();

/**
 * The contact's own counterparty, else one with its name. Not from the cache: a client that a
 * colleague has just added must not be created again.
 */
export async function findCounterpartyOf(contact: CrmContactDetail, legalEntityId?: string) {
  const rows = asItems(await listCounterparties(legalEntityId || undefined, true)).filter(
    (row) => row?.id,
  );
  return (
    rows.find(({ id }) => id === contact.counterpartyId) ??
    rows.find(({ name }) => plain(name) === plain(contact.name))
  );
}

/** The id of the counterparty that the contact has or shares its name with, else of a new client. */
export async function counterpartyForDeal(contact: CrmContactDetail, legalEntityId: string) {
  const known = await findCounterpartyOf(contact, legalEntityId);
  if (known) return known.id;

  const created = await createCounterparty({
    name: contact.name.trim(),
    type: 'client',
    legalEntityId: legalEntityId || null,
    contactInfo: {
      phone: contact.phone || null,
      email: contact.email || null,
      source: contact.source || null,
    },
  });
  const id = String(created.id ?? '').trim();
  if (!id) throw new Error('Не удалось подготовить контрагента для сделки');
  return id;
}
