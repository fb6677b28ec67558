import { useEffect, useRef, useState } from 'react';
import { type CrmContactDetail, getCrmContact } from '@/api/crmApi';
import { existingLegalEntityId, useLegalEntities } from '@/data/directories';
import { useAction } from '@/data/useAction';
import type { DealWizardPrefill } from '@/features/dealWizard/dealWizardProps';
import { notifyError, notifyInfo } from '@/toast';
import { counterpartyForDeal } from './counterpartyForDeal';
import type { CrmRights } from './useCrmRights';

type LinkDeal = (link: { contactId: string; dealId: string }) => Promise<unknown>;

const NOT_LINKED =
  'Сделка создана, но не привязана к контакту. Она выбрана в карточке: нажмите «Привязать сделку».';

export function useDealFromContact(
  contact: CrmContactDetail | undefined,
  { profile, userId, canCreateDealFromContact }: CrmRights,
  linkCreatedDeal: LinkDeal,
  saveEdits: () => Promise<void>,
) {
  const [wizard, setWizard] = useState<{ contactId: string; prefill: DealWizardPrefill } | null>(
    null,
  );
  const legalEntities = useLegalEntities(canCreateDealFromContact);
  const [chosenEntityId, setDealWizardLegalEntityId] = useState('');
  const onlyEntityId = legalEntities.items.length === 1 ? legalEntities.items[0]?.id : '';
  const existing = (id?: string | null) => existingLegalEntityId(id ?? '', legalEntities);
  // A colleague may have deleted the default since the profile was loaded.
  const usualId = existing(profile?.defaultLegalEntityId) || onlyEntityId || '';
  const dealWizardLegalEntityId = canCreateDealFromContact
    ? existing(chosenEntityId) || usualId
    : '';

  const contactId = contact?.id;
  const openContactId = useRef(contactId);
  useEffect(() => {
    openContactId.current = contactId;
  }, [contactId]);

  const prepareDealM = useAction(
    async () => {
      if (!contact) throw new Error('Сначала выберите CRM контакт');
      await saveEdits();
      // Its name, owner or counterparty may have been saved since the tap.
      const stored = await getCrmContact(contact.id);
      const counterpartyId = await counterpartyForDeal(stored, dealWizardLegalEntityId);
      // Over another contact's card the wizard would pass for that contact's deal.
      if (openContactId.current !== contact.id) return;
      const ownerUserId = stored.ownerUserId || userId || undefined;
      setWizard({
        contactId: contact.id,
        prefill: { name: `Сделка: ${stored.name}`, counterpartyId, ownerUserId },
      });
    },
    // It may create a client, as «Создать контрагента» does, so the two take turns.
    {
      record: ['contact', contactId ?? ''],
      saves: null,
      changes: ['counterparty'],
      errorText: 'Ошибка подготовки сделки',
    },
  );

  return {
    dealWizardLegalEntityId,
    setDealWizardLegalEntityId,
    dealWizardOpen: wizard !== null,
    dealWizardPrefill: wizard?.prefill ?? null,
    openingDealFromContact: prepareDealM.isPending,
    openDealWizardFromContact: () => prepareDealM.mutate(),
    closeDealWizard: () => setWizard(null),
    onCommittedDealFromWizard: async (dealId: string) => {
      if (!wizard) return;
      // Not passed on: the wizard closes, because another try there would create a second deal.
      await linkCreatedDeal({ contactId: wizard.contactId, dealId }).then(
        () => notifyInfo('Сделка привязана к CRM-контакту'),
        () => notifyError(NOT_LINKED),
      );
    },
  };
}

export type DealFromContact = ReturnType<typeof useDealFromContact>;
