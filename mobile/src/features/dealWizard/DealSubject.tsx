import { StyleSheet, View } from 'react-native';
import { Card } from '../../components/Card';
import { DraftField } from '../../components/DraftFields';
import { MobileDateField } from '../../components/dateTimeFields';
import { Field } from '../../components/Field';
import { formatMoneyInput } from '../../format/moneyInput';
import { useDraft } from '../../lib/drafts';
import { space } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { DealSection } from './DealSection';
import type { DealWizardState } from './useDealWizardState';

type PartProps = { s: DealWizardState; onPlace: (y: number) => void };

export const DealSubject = ({ s, onPlace }: PartProps) => (
  <DealSection
    title="Сделка"
    question="О чём договорились, на какую сумму и к какому сроку?"
    onPlace={onPlace}
  >
    <Card>
      <DraftField drafts={s.form} name="name" label="Название" />
      <Amount s={s} />
      <View style={styles.dates}>
        <Day s={s} name="contractDate" label="Дата договора" />
        <Day s={s} name="executionDate" label="Срок исполнения" />
      </View>
      <DraftField drafts={s.form} name="goodsRef" label="Предмет сделки" multiline />
    </Card>
  </DealSection>
);

const Amount = ({ s }: { s: DealWizardState }) => (
  <Field
    large
    selectTextOnFocus
    label="Сумма"
    keyboardType="decimal-pad"
    value={useDraft(s.form, 'amount')}
    onChangeText={(text) => s.form.setState({ amount: formatMoneyInput(text) })}
  />
);

type DayProps = { s: DealWizardState; name: 'contractDate' | 'executionDate'; label: string };

function Day({ s, name, label }: DayProps) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.date}>
      <MobileDateField
        label={label}
        placeholder="Выберите дату"
        colors={colors}
        value={useDraft(s.form, name)}
        onChange={(day) => s.form.setState({ [name]: day })}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  dates: { flexDirection: 'row', gap: space.m },
  date: { flex: 1 },
});
