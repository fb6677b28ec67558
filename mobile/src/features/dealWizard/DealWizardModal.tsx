import { lazyModal } from '@/components/layout/lazyScreen';
import type { DealWizardProps } from './dealWizardProps';

const DealWizard = lazyModal(() => import('./DealWizard').then((m) => m.DealWizard));

/**
 * Creates or edits a deal with its documents, for managers and above. It loads its own code and lists
 * when opened. Each opening starts afresh, except with what could not be saved when it was left.
 */
export function DealWizardModal(props: DealWizardProps) {
  const { open, mode = 'create', initialDealId } = props;
  if (!open) return null;
  return <DealWizard key={`${mode} ${initialDealId}`} {...props} mode={mode} />;
}
