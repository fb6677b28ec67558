import { StyleSheet, View } from 'react-native';
import { PROPOSAL_AI_MEMO_FIELDS, type ProposalAiMemoField } from '@/api/proposalsApi';
import { AppText } from '@/components/display/AppText';
import { Field } from '@/components/fields/Field';
import { Card } from '@/components/layout/Card';
import { useFormSelector, useFormValue } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { ChoiceRow } from '../ChoiceRow';
import type { WizardText } from './useWizardText';
import { missingMemoLabels } from './wizardFields';

type Props = { text: WizardText };

export function MemoCard({ text }: Props) {
  const { form, storedMemo } = text;
  const missing = useFormSelector(form, ({ memo }) =>
    missingMemoLabels({ ...storedMemo, ...memo }),
  );
  const withoutMinimum = useFormValue(form, 'withoutMinimum');
  return (
    <Card
      title="Памятка для ИИ"
      hint="Порядок блоков фиксирован: результат → проблема → решение → развёрнутый результат → доказательства → условия → следующий шаг."
    >
      {PROPOSAL_AI_MEMO_FIELDS.map((field) => (
        <MemoField key={field.key} text={text} field={field} />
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

function MemoField({ text, field }: Props & { field: ProposalAiMemoField }) {
  const { form, storedMemo, changedMemo, isSaving } = text;
  const { key, label, hint, required } = field;
  const typed = useFormSelector(form, ({ memo }) => memo[key]);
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
        editable={!isSaving}
        value={String(typed ?? storedMemo[key] ?? '')}
        onChangeText={(next) =>
          form.set({ memo: changedMemo({ ...form.getValues().memo, [key]: next }) })
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: space.xs } });
