import { lazyModal } from '@/components/layout/lazyScreen';
import type { DealWizardProps } from './dealWizardProps';

const DealWizard = lazyModal(() => import('./DealWizard').then((m) => m.DealWizard));

/**
 * Creates or edits a deal with its documents, for managers and above. It loads its own code and lists
 * when opened, starts each opening with a fresh form and invalidates deals after a save.
 */
export function DealWizardModal(props: DealWizardProps) {
  const { open, mode = 'create', initialDealId } = props;
  if (!open) return null;
  return <DealWizard key={`${mode} ${initialDealId}`} {...props} mode={mode} />;
}
