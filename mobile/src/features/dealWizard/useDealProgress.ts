import { useFormSelector } from '@/data/useRecordForm';
import { isMeaningfulWizardItem } from './dealWizardItems';
import type { DealFormState } from './useDealForm';

export const useHasDocuments = (s: DealFormState) =>
  useFormSelector(s.form, ({ rows }) => rows.some(isMeaningfulWizardItem));

/** The documents in the order of their cards. What is typed in one doesn't change the list. */
export const useItemIds = (s: DealFormState) =>
  useFormSelector(s.form, ({ rows }) => rows.map(({ itemId }) => itemId).join(' ')).split(' ');

const SHARING = 'На устройстве PDF открывается через «Поделиться» / системный просмотр.';

export function useHint(s: DealFormState): string {
  const hasDocuments = useHasDocuments(s);
  if (s.isEdit) {
    return hasDocuments
      ? `Измените поля, сформируйте превью PDF и сохраните. ${SHARING}`
      : 'Измените поля сделки и нажмите «Сохранить». Документы можно добавить позже.';
  }
  return hasDocuments
    ? `Заполните поля, добавьте позиции, затем «Сформировать превью». ${SHARING}`
    : 'Заполните поля сделки и нажмите «Создать сделку». Договор можно добавить позже.';
}
