import { useQuery } from '@tanstack/react-query';
import {
  type CrmContact,
  createCrmContact,
  getCrmContact,
  getCrmContactInsights,
  updateCrmContact,
} from '@/api/crmApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { cacheChange } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { crmKeys } from '../crmKeys';

const BLANK = { name: '', phone: '', email: '', source: '', ownerUserId: '' };

export type ContactFields = typeof BLANK;

const toFields = (contact: CrmContact): ContactFields => ({
  name: contact.name ?? '',
  phone: contact.phone ?? '',
  email: contact.email ?? '',
  source: contact.source ?? '',
  ownerUserId: contact.ownerUserId ?? '',
});

/** An empty field is left out of a new contact, and is cleared with null in a stored one. */
function bodyOf<Empty>(fields: ContactFields, empty: Empty) {
  if (!fields.name.trim()) throw new Error('Укажите имя контакта');
  const filled = (text: string): string | Empty => text.trim() || empty;
  return {
    name: fields.name.trim(),
    phone: filled(fields.phone),
    email: filled(fields.email),
    source: filled(fields.source),
    ownerUserId: filled(fields.ownerUserId),
  };
}

/** The form of a new contact, and the open contact with its form. `contactId` is empty for none. */
export function useContactForms(contactId: string, firstStageId: string | undefined) {
  const newContactForm = useRecordForm({ empty: BLANK });
  const createM = useAction(
    async () => {
      await newContactForm.submit((fields) =>
        createCrmContact({ ...bodyOf(fields, undefined), stageId: firstStageId }),
      );
      void invalidate('contact');
    },
    { errorText: 'Не удалось создать контакт' },
  );

  const enabled = contactId !== '';
  const contactQ = useQuery({
    queryKey: crmKeys.contact(contactId),
    queryFn: () => getCrmContact(contactId),
    enabled,
  });
  const insightsQ = useQuery({
    queryKey: crmKeys.insights(contactId),
    queryFn: () => getCrmContactInsights(contactId),
    enabled,
  });
  const contactForm = useRecordForm({ key: contactId, query: contactQ, toFields, empty: BLANK });
  const updateContactM = useAction(
    async () => {
      const saved = await contactForm.submit(async (fields) => {
        const patch = bodyOf(fields, null);
        const stored = await updateCrmContact(contactId, patch);
        cacheChange<CrmContact>(crmKeys.contact(contactId), patch);
        return stored;
      });
      notifyInfo(`Контакт «${saved.name}» обновлён`);
      await invalidate('contact', crmKeys.contact(contactId));
    },
    { subject: contactId, errorText: 'Не удалось сохранить контакт' },
  );

  return {
    newContactForm,
    createM,
    contactQ,
    contact: contactQ.data,
    insightsQ,
    contactForm,
    updateContactM,
  };
}
