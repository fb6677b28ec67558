import { Hint } from '@/components/display/Hint';
import { FormDate, FormMoney, FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { SideBySide } from '@/components/layout/SideBySide';
import { DealSection } from './DealSection';
import type { DealFormState } from './useDealForm';
import type { DealCommit } from './useDealWizardState';

type PartProps = { s: DealFormState & DealCommit; onOffset: (y: number) => void };

export const DealSubject = ({ s: { form, isLocked, replacedAmount }, onOffset }: PartProps) => (
  <DealSection
    title="Сделка"
    question="О чём договорились, на какую сумму и к какому сроку?"
    onOffset={onOffset}
  >
    <Card>
      <FormText form={form} name="name" label="Название" editable={!isLocked} />
      <FormMoney
        form={form}
        name="amount"
        label="Сумма"
        large
        selectTextOnFocus
        editable={!isLocked}
      />
      {replacedAmount && (
        <Hint>{`Это сумма проведённых отгрузок. До неё здесь стояло ${replacedAmount} ₽.`}</Hint>
      )}
      <SideBySide alignBottom>
        <FormDate form={form} name="contractDate" label="Дата договора" disabled={isLocked} />
        <FormDate form={form} name="executionDate" label="Срок исполнения" disabled={isLocked} />
      </SideBySide>
      <FormText form={form} name="goodsRef" label="Предмет сделки" multiline editable={!isLocked} />
    </Card>
  </DealSection>
);
