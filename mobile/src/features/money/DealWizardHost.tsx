import { useNavigation } from '@react-navigation/native';
import { lazy, Suspense, useState } from 'react';
import type { MoneyScreenState } from './useMoneyScreenState';

const DealWizardModal = lazy(() =>
  import('@/features/dealWizard/DealWizardModal').then((m) => ({ default: m.DealWizardModal })),
);

/** The deal wizard over the money screen's lists, loaded when it is first opened. */
export function DealWizardHost({ s }: { s: MoneyScreenState }) {
  const navigation = useNavigation();
  const open = s.dealWizardOpen && s.canWriteDeals;
  const [wasOpen, setWasOpen] = useState(open);
  if (open && !wasOpen) setWasOpen(true);
  if (!wasOpen) return null;
  return (
    <Suspense>
      <DealWizardModal
        open={open}
        onClose={() => s.setDealWizardOpen(false)}
        legalEntityId={s.legalEntityId}
        legalEntities={s.legalEntities}
        onLegalEntityChange={(id) => s.setLegalEntityFilter(id, { markTouched: true })}
        counterparties={s.counterpartiesList}
        dealStatuses={s.dealStatusesList}
        employees={s.dealEmployeesList}
        profileUserId={s.profile?.user?.id}
        onNavigateToDealsRegistry={() => navigation.navigate('deals' as never)}
      />
    </Suspense>
  );
}
