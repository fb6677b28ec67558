import { lazy, Suspense } from 'react';
import type { DealWizardProps } from './dealWizardProps';

const DealWizard = lazy(() => import('./DealWizard').then((m) => ({ default: m.DealWizard })));

/**
 * Creates or edits a deal with its documents, for managers and above. It loads its own code and lists
 * when opened, starts each opening with a fresh form and invalidates deals after a save.
 */
export function DealWizardModal(props: DealWizardProps) {
  const { open, mode = 'create', initialDealId } = props;
  if (!open) return null;
  return (
    <Suspense>
      <DealWizard key={`${mode} ${initialDealId}`} {...props} mode={mode} />
    </Suspense>
  );
}
