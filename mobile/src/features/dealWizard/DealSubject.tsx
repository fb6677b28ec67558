import { StyleSheet, View } from 'react-native';
import { FormDate, FormMoney, FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { space } from '@/theme/scale';
import { DealSection } from './DealSection';
import type { DealWizardState } from './useDealWizardState';

type PartProps = { s: DealWizardState; onOffset: (y: number) => void };

export const DealSubject = ({ s: { form }, onOffset }: PartProps) => (
  <DealSection
    title="Сделка"
    question="О чём договорились, на какую сумму и к какому сроку?"
    onOffset={onOffset}
  >
    <Card>
      <FormText form={form} name="name" label="Название" />
      <FormMoney form={form} name="amount" label="Сумма" large selectTextOnFocus />
      <View style={styles.dates}>
        <View style={styles.date}>
          <FormDate form={form} name="contractDate" label="Дата договора" />
        </View>
        <View style={styles.date}>
          <FormDate form={form} name="executionDate" label="Срок исполнения" />
        </View>
      </View>
      <FormText form={form} name="goodsRef" label="Предмет сделки" multiline />
    </Card>
  </DealSection>
);

const styles = StyleSheet.create({
  dates: { flexDirection: 'row', gap: space.m },
  date: { flex: 1 },
});
