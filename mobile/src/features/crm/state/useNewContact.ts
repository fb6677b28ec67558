import { createCrmContact } from '@/api/crmApi';
import { cacheNew } from '@/data/cacheRecord';
import { typedIn } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { useAskOnBack } from '@/uiVisibility';
import { crmKeys } from '../crmKeys';
import { BLANK_CONTACT, requireContactName, toContactBody } from './contactFields';

export function useNewContact(stageId: string | undefined) {
  const newContactForm = useRecordForm({
    record: ['contact'],
    empty: BLANK_CONTACT,
    isContinued: true,
  });
  useAskOnBack(
    typedIn(newContactForm, ({ name, phone, email, source }) => [name, phone, email, source]),
  );
  const createM = useAction(
    async () => {
      const contact = await newContactForm.submit((fields) => {
        requireContactName(fields);
        return createCrmContact({ ...toContactBody(fields, undefined), stageId });
      });
      cacheNew(crmKeys.contacts, contact);
    },
    { record: ['contact'], errorText: 'Не удалось создать контакт' },
  );
  return { newContactForm, createM };
}

export type NewContact = ReturnType<typeof useNewContact>;
