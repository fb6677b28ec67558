import { useQuery } from '@tanstack/react-query';
import { dealWizardSources } from '@/api/money/dealWizard';
import { Button } from '@/components/controls/Button';
import { useFormSelector } from '@/data/useRecordForm';
import { DealDocumentCard, type DealDocumentCardProps } from './DealDocumentCard';
import { DealSection } from './DealSection';
import { dealKeys } from './dealKeys';
import { newItemRow } from './dealWizardItems';

type PartProps = { s: DealDocumentCardProps['s']; onOffset: (y: number) => void };

export function DealDocuments({ s, onOffset }: PartProps) {
  const itemIds = useFormSelector(s.form, ({ rows }) =>
    rows.map(({ itemId }) => itemId).join(' '),
  ).split(' ');
  const sourcesQ = useQuery({ queryKey: dealKeys.wizardSources, queryFn: dealWizardSources });
  return (
    <DealSection
      title="Документы"
      question="Нужен договор? ИИ напишет его по описанию, или возьмите готовый из каталога."
      onOffset={onOffset}
    >
      {itemIds.map((itemId, index) => (
        <DealDocumentCard
          key={itemId}
          s={s}
          itemId={itemId}
          number={index + 1}
          sourcesQ={sourcesQ}
        />
      ))}
      <Button
        wide
        variant="outline"
        title="+ Добавить документ"
        disabled={s.isLocked}
        onPress={() => s.form.set({ rows: [...s.form.getValues().rows, newItemRow()] })}
      />
    </DealSection>
  );
}
