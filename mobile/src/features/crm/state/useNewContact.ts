import { createCrmContact } from '@/api/crmApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { BLANK_CONTACT, requireContactName, toContactBody } from './contactFields';

export function useNewContact(stageId: string | undefined) {
  const newContactForm = useRecordForm({ record: ['contact'], empty: BLANK_CONTACT });
  const createM = useAction(
    () =>
      newContactForm.submit((fields) => {
        requireContactName(fields);
        return createCrmContact({ ...toContactBody(fields, undefined), stageId });
      }),
    { record: ['contact'], errorText: 'Не удалось создать контакт' },
  );
  return { newContactForm, createM };
}

export type NewContact = ReturnType<typeof useNewContact>;
