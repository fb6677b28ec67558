import { notFound } from '../../core/errors';
import { type Ctx, textOf } from '../../core/http';
import { crmContacts } from '../crm/records';

export function contactAt(c: Ctx, id: unknown) {
  const contact = crmContacts.of(c.var.me.company).get(textOf(id));
  if (!contact) throw notFound('Контакт CRM не найден.');
  return contact;
}
