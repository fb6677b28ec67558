import { useStore } from 'zustand';
import type { DealForm } from './dealWizardForm';
import { isMeaningfulWizardItem } from './dealWizardItems';
import type { DealWizardState } from './useDealWizardState';

/** Reads one answer from the form; who asks is drawn again only when the answer changes. */
export const useAnswer = <Answer extends string | boolean | number>(
  s: DealWizardState,
  read: (form: DealForm) => Answer,
) => useStore(s.form, read);

export const useHasDocuments = (s: DealWizardState) =>
  useAnswer(s, ({ rows }) => rows.some(isMeaningfulWizardItem));

const SHARING = 'На устройстве PDF открывается через «Поделиться» / системный просмотр.';

export function useHint(s: DealWizardState): string {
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
