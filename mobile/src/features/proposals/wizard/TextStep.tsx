import { StyleSheet, View } from 'react-native';
import type { ProposalSection } from '@/api/proposalsApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Field } from '@/components/fields/Field';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { useFormSelector } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { preservedStructureBlocks } from '../proposalSectionText';
import { GenerateButton } from './Generation';
import { BandCard, RecipientLogoCard } from './ImageCards';
import { MemoCard } from './MemoCard';
import type { ProposalWizard } from './useProposalWizard';
import type { WizardText } from './useWizardText';
import { changedTexts } from './wizardFields';

export function TextStep({ wizard }: { wizard: ProposalWizard }) {
  const { text, setStep } = wizard;
  const { form, sections, storedTexts, legacyBody, saveM, isSaving, isGenerating } = text;
  const isBusy = isGenerating || isSaving;
  // A colleague's new text has other sections. What was typed into the old ones can still be copied.
  const leftOver = useFormSelector(form, ({ texts }) =>
    Object.keys(texts)
      .filter((key) => !(key in storedTexts))
      .map((key) => texts[key])
      .join('\n\n'),
  );
  return (
    <>
      <RecipientLogoCard text={text} />
      <BandCard text={text} />
      <MemoCard text={text} />
      <Card>
        <FormText
          multiline
          form={form}
          name="prompt"
          placeholder="Доп. запрос для ИИ (опционально)"
        />
        <GenerateButton text={text} />
      </Card>
      {sections.length === 0 && legacyBody ? (
        <Card>
          <Field
            multiline
            label="Прежний текст (только чтение)"
            minHeight={160}
            editable={false}
            value={legacyBody}
          />
        </Card>
      ) : null}
      {leftOver ? (
        <Card
          title="Ваш несохранённый текст"
          hint="Разделы, для которых он набран, кто-то заменил. Скопируйте нужное: после сохранения он пропадёт."
        >
          <AppText selectable>{leftOver}</AppText>
        </Card>
      ) : null}
      {sections.map((section) => (
        <SectionEditor key={section.key} text={text} section={section} editable={!isBusy} />
      ))}
      <View style={styles.buttons}>
        <Button variant="outline" title="Назад" disabled={isBusy} onPress={() => setStep(1)} />
        <View style={styles.rest}>
          <Button
            wide
            title={isSaving ? 'Сохранение…' : 'Сохранить текст и далее'}
            busy={isSaving}
            disabled={isBusy || sections.length === 0}
            onPress={() => saveM.mutate()}
          />
        </View>
      </View>
    </>
  );
}

type SectionEditorProps = {
  text: WizardText;
  section: ProposalSection;
  editable: boolean;
};

function SectionEditor({ text, section, editable }: SectionEditorProps) {
  const { form, storedTexts } = text;
  const { key, title } = section;
  const typed = useFormSelector(form, ({ texts }) => texts[key]);
  const preserved = preservedStructureBlocks(section)
    .map(({ type }) => (type === 'callout' ? 'врезка' : 'таблица'))
    .join(', ');
  return (
    <Card title={title}>
      <Field
        multiline
        accessibilityLabel={title}
        minHeight={240}
        editable={editable}
        value={typed ?? storedTexts[key] ?? ''}
        onChangeText={(next) => {
          const { texts } = form.getValues();
          const sent = form.isUnanswered() ? texts : {};
          form.set({ texts: changedTexts({ ...texts, [key]: next }, storedTexts, sent) });
        }}
      />
      {preserved ? (
        <AppText kind="caption" tone="textMuted">{`Сохранены: ${preserved}`}</AppText>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: space.s },
  rest: { flex: 1 },
});
