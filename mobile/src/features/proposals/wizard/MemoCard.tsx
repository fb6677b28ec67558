import { StyleSheet, View } from 'react-native';
import { PROPOSAL_AI_MEMO_FIELDS, type ProposalAiMemoField } from '@/api/proposalsApi';
import { AppText } from '@/components/display/AppText';
import { Field } from '@/components/fields/Field';
import { Card } from '@/components/layout/Card';
import { type Form, useFormSelector, useFormValue } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { ChoiceRow } from '../ChoiceRow';
import { missingMemoLabels, type WizardFields } from './wizardFields';

type Props = { form: Form<WizardFields>; editable: boolean };

export function MemoCard({ form, editable }: Props) {
  const missing = useFormSelector(form, missingMemoLabels);
  const withoutMinimum = useFormValue(form, 'withoutMinimum');
  return (
    <Card
      title="Памятка для ИИ"
      hint="Порядок блоков фиксирован: результат → проблема → решение → развёрнутый результат → доказательства → условия → следующий шаг."
    >
      {PROPOSAL_AI_MEMO_FIELDS.map((field) => (
        <MemoField key={field.key} form={form} editable={editable} field={field} />
      ))}
      {missing ? (
        <ChoiceRow
          kind="checkbox"
          label={`Сгенерировать без обязательных полей (${missing})`}
          checked={withoutMinimum}
          onPress={() => form.set({ withoutMinimum: !withoutMinimum })}
        />
      ) : null}
    </Card>
  );
}

function MemoField({ form, editable, field }: Props & { field: ProposalAiMemoField }) {
  const { key, label, hint, required } = field;
  const text = useFormSelector(form, ({ memo }) => String(memo[key] ?? ''));
  return (
    <View style={styles.field}>
      <AppText kind="strong">{required ? `${label} *` : label}</AppText>
      <AppText kind="caption" tone="textMuted">
        {hint}
      </AppText>
      <Field
        multiline
        accessibilityLabel={label}
        minHeight={key === 'freeNotes' ? 160 : 120}
        editable={editable}
        value={text}
        onChangeText={(typed) => form.set({ memo: { ...form.getValues().memo, [key]: typed } })}
      />
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: space.xs } });
