import { AppModal } from '../../components/AppModal';
import { WindowBar } from '../../components/WindowBar';
import type { DealWizardProps } from './dealWizardProps';

/** Creates or edits a deal together with its documents. */
export function DealWizardModal({ open, onClose, mode = 'create' }: DealWizardProps) {
  const title =
    mode === 'edit' ? 'Сделка: редактирование и документы' : 'Мастер сделки (превью до сохранения)';
  return (
    <AppModal visible={open} animation="slide" label={title} onClose={onClose}>
      <WindowBar title={title} />
    </AppModal>
  );
}
