import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { listShipmentsByDeal } from '@/api/inventory/shipments';
import { createDealWizardDraftFromDeal } from '@/api/money/dealWizard';
import { formatMoneyInput } from '@/format/moneyInput';
import { asItems } from '@/lib/asItems';
import { useRecordForm } from '@/lib/useRecordForm';
import { useAuthProfile } from '@/session/useAuthProfile';
import { extractErrorMessage, notifyError } from '@/toast';
import { dealKeys } from './dealKeys';
import { buildPayload, type DealForm, formOfDraft, newDealForm } from './dealWizardForm';
import type { DealWizardProps } from './dealWizardProps';
import { discardDraft, type ServerDraft } from './serverDraft';
import { sumPostedShipmentAmounts } from './sumPostedShipmentAmounts';

/** What is filled in: from the host for a new deal, from the server for one that exists. */
export function useDealForm(host: DealWizardProps, draft: ServerDraft) {
  const [empty] = useState(() => newDealForm(host.createPrefill));
  const form = useRecordForm({ empty });
  const { existingDealId, load, retryLoad } = useDealToEdit(host, draft, form.set);
  const { data } = useQuery({
    queryKey: dealKeys.shipments(existingDealId),
    queryFn: () => listShipmentsByDeal(existingDealId),
    enabled: existingDealId !== '',
  });
  const shipped = sumPostedShipmentAmounts(asItems(data));
  // What was shipped is what the deal is worth, until somebody types another amount.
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
    (answer: Awaited<ReturnType<typeof createDealWizardDraftFromDeal>>) => {
      const deal = answer.dealSnapshot;
      draft.adopt(String(answer.id ?? ''));
      onLoaded(formOfDraft(answer));
      setExistingDealId(String(deal?.existingDealId || dealId));
      if (deal?.legalEntityId) onLegalEntityChange(String(deal.legalEntityId));
      setLoad('done');
    },
  );

  useEffect(() => {
    if (!dealId || !attempt) return;
    let isAbandoned = false;
    createDealWizardDraftFromDeal(dealId).then(
      (answer) => {
        if (isAbandoned) void discardDraft(String(answer.id));
        else take(answer);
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
