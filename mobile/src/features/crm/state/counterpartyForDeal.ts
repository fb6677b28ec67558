import type { CrmContactDetail } from '@/api/crmApi';
import { createCounterparty, listCounterparties } from '@/api/money/counterparties';
import { counterpartiesQuery } from '@/data/directories';
import { invalidate } from '@/data/invalidate';
import { asItems } from '@/lib/asItems';

const plain = (name: string | null | undefined) => (name ?? '').trim().toLowerCase();

/** The id of the contact's own counterparty, else of one with its name, else of a new client. */
export async function counterpartyForDeal(contact: CrmContactDetail, legalEntityId: string) {
  // Not from the cache: a client that a colleague has just added must not be created again.
  const rows = asItems(await listCounterparties(legalEntityId || undefined, true)).filter(
    (row) => row?.id,
  );
  const known =
    rows.find(({ id }) => id === contact.counterpartyId) ??
    rows.find(({ name }) => plain(name) === plain(contact.name));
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
  await invalidate('counterparty', counterpartiesQuery({ legalEntityId }).queryKey);
  return id;
}
