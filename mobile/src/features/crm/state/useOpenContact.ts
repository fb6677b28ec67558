import { useQuery } from '@tanstack/react-query';
import { getCrmContact, getCrmContactInsights, updateCrmContact } from '@/api/crmApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { contactQuery, crmKeys } from '../crmKeys';
import {
  BLANK_CONTACT,
  type ContactFields,
  requireContactName,
  toContactBody,
  toContactFields,
} from './contactFields';
import type { CrmEmployees } from './useCrmEmployees';

/** The contact whose card is open; `contactId` is empty for none. */
export function useOpenContact(contactId: string, { employeeOptions }: CrmEmployees) {
  const record = ['contact', contactId] as const;
  const contactQ = useQuery(contactQuery(contactId));
  const insightsQ = useQuery({
    queryKey: crmKeys.insights(contactId),
    queryFn: () => getCrmContactInsights(contactId),
    enabled: contactId !== '',
  });
  const contactForm = useRecordForm({
    record,
    query: contactQ,
    toFields: toContactFields,
    empty: BLANK_CONTACT,
    refusals: {
      name: 'имя контакта',
      phone: 'телефон',
      email: 'эл. почту',
      source: 'источник',
      // Two colleagues may take the same new lead, and the first would not know that it was taken away.
      ownerUserId: ({ ownerUserId }: ContactFields) => {
        const owner =
          employeeOptions.find(({ id }) => id === ownerUserId)?.label ?? 'другой сотрудник';
        return `Ответственный уже назначен: ${owner}. Если сохранить ещё раз, ваш выбор заменит его.`;
      },
    },
  });
  const save = () => {
    requireContactName(contactForm.getValues());
    return contactForm.saveChanges(
      (values) => toContactBody(values, null),
      (patch) => updateCrmContact(contactId, patch),
      { check: () => getCrmContact(contactId) },
    );
  };
  const updateContactM = useAction(
    async () => {
      const { name } = contactForm.getValues();
      const saved = await save();
      notifyInfo(`Контакт «${saved?.name ?? name.trim()}» обновлён`);
    },
    { record, errorText: 'Не удалось сохранить контакт' },
  );
  return {
    contactQ,
    contact: contactQ.data,
    insightsQ,
    contactForm,
    updateContactM,
    /** For what is made of the stored contact, within an action of its record. */
    saveEdits: async () => {
      if (Object.keys(contactForm.getChanges()).length > 0) await save();
    },
  };
}

export type OpenContact = ReturnType<typeof useOpenContact>;
