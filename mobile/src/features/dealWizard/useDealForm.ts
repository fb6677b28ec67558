import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { listShipmentsByDeal } from '@/api/inventory/shipments';
import { createDealWizardDraftFromDeal } from '@/api/money/dealWizard';
import { useRecordForm } from '@/data/useRecordForm';
import { inventoryKeys } from '@/features/inventory/inventoryKeys';
import { formatMoneyInput } from '@/format/moneyInput';
import { asItems } from '@/lib/asItems';
import { useAuthProfile } from '@/session/useAuthProfile';
import { extractErrorMessage, notifyError } from '@/toast';
import { buildPayload, type DealForm, formOfDraft, newDealForm } from './dealWizardForm';
import type { DealWizardProps } from './dealWizardProps';
import { discardDraft, type ServerDraft } from './serverDraft';
import { sumPostedShipmentAmounts } from './sumPostedShipmentAmounts';

/** The deal's form, prefilled by the host for a new deal and by the server for an existing one. */
export function useDealForm(host: DealWizardProps, draft: ServerDraft) {
  const [empty] = useState(() => newDealForm(host.createPrefill));
  const form = useRecordForm({ empty });
  const { existingDealId, load, retryLoad } = useDealToEdit(host, draft, form.set);
  const { data } = useQuery({
    queryKey: inventoryKeys.dealShipments(existingDealId),
    queryFn: () => listShipmentsByDeal(existingDealId),
    enabled: existingDealId !== '',
  });
  const shipped = sumPostedShipmentAmounts(asItems(data));
  // The posted total replaces the amount whenever it changes; the user can still type over it.
  const fillAmount = useEffectEvent((amount: number) =>
    form.set({ amount: formatMoneyInput(String(amount)) }),
  );
  useEffect(() => {
    if (shipped > 0) fillAmount(shipped);
  }, [shipped]);

  const { legalEntityId } = host;
  const profileUserId = useAuthProfile().profile?.user?.id ?? '';
  return {
    form,
    existingDealId,
    profileUserId,
    load,
    retryLoad,
    payloadOf: (values: DealForm) =>
      buildPayload(
        { ...values, ownerUserId: values.ownerUserId || profileUserId },
        { legalEntityId, existingDealId },
      ),
  };
}

/** Has the server make a draft of the deal. Nothing can be saved before it is there. */
function useDealToEdit(
  { mode, initialDealId, onLegalEntityChange }: DealWizardProps,
  draft: ServerDraft,
  onLoaded: (form: DealForm) => void,
) {
  const dealId = (mode === 'edit' && initialDealId) || '';
  const [attempt, setAttempt] = useState(1);
  const [existingDealId, setExistingDealId] = useState('');
  const [load, setLoad] = useState<'running' | 'failed' | 'done'>(dealId ? 'running' : 'done');

  const take = useEffectEvent(
    (response: Awaited<ReturnType<typeof createDealWizardDraftFromDeal>>) => {
      const deal = response.dealSnapshot;
      draft.adopt(String(response.id ?? ''));
      onLoaded(formOfDraft(response));
      setExistingDealId(String(deal?.existingDealId || dealId));
      if (deal?.legalEntityId) onLegalEntityChange(String(deal.legalEntityId));
      setLoad('done');
    },
  );

  useEffect(() => {
    if (!dealId || !attempt) return;
    let isAbandoned = false;
    createDealWizardDraftFromDeal(dealId).then(
      (response) => {
        if (isAbandoned) void discardDraft(String(response.id));
        else take(response);
      },
      (error) => {
        notifyError(extractErrorMessage(error, 'Ошибка загрузки'));
        if (!isAbandoned) setLoad('failed');
      },
    );
    return () => {
      isAbandoned = true;
    };
  }, [dealId, attempt]);

  return {
    existingDealId,
    load,
    retryLoad: () => {
      setLoad('running');
      setAttempt((count) => count + 1);
    },
  };
}
