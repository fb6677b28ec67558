import { StyleSheet, View } from 'react-native';
import type { ProposalSection } from '@/api/proposalsApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Field } from '@/components/fields/Field';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { type Form, useFormSelector, useFormValue } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { preservedStructureBlocks, sectionPlainText } from '../proposalSectionText';
import { GenerateButton } from './Generation';
import { BandCard, RecipientLogoCard } from './ImageCards';
import { MemoCard } from './MemoCard';
import type { ProposalWizard } from './useProposalWizard';
import type { WizardFields } from './wizardFields';

export function TextStep({ wizard }: { wizard: ProposalWizard }) {
  const { form, isGenerating, saveTextM, setStep } = wizard;
  const sections = useFormValue(form, 'sections');
  const legacyBody = useFormValue(form, 'legacyBody');
  // Both responses replace the sections, and with them whatever was typed meanwhile.
  const isBusy = isGenerating || saveTextM.isPending;
  return (
    <>
      <RecipientLogoCard wizard={wizard} />
      <BandCard wizard={wizard} />
      <MemoCard form={form} editable={!saveTextM.isPending} />
      <Card>
        <FormText
          multiline
          form={form}
          name="prompt"
          placeholder="Доп. запрос для ИИ (опционально)"
        />
        <GenerateButton wizard={wizard} />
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
      {sections.map((section, position) => (
        <SectionEditor
          key={section.key}
          form={form}
          section={section}
          position={position}
          editable={!isBusy}
        />
      ))}
      <View style={styles.buttons}>
        <Button variant="outline" title="Назад" disabled={isBusy} onPress={() => setStep(1)} />
        <View style={styles.rest}>
          <Button
            wide
            title={saveTextM.isPending ? 'Сохранение…' : 'Сохранить текст и далее'}
            busy={saveTextM.isPending}
            disabled={isBusy || sections.length === 0}
            onPress={() => saveTextM.mutate()}
          />
        </View>
      </View>
    </>
  );
}

type SectionEditorProps = {
  form: Form<WizardFields>;
  section: ProposalSection;
  position: number;
  editable: boolean;
};

function SectionEditor({ form, section, position, editable }: SectionEditorProps) {
  const typed = useFormSelector(form, ({ typedTexts }) => typedTexts[position]);
  const preserved = preservedStructureBlocks(section)
    .map(({ type }) => (type === 'callout' ? 'врезка' : 'таблица'))
    .join(', ');
  return (
    <Card title={section.title}>
      <Field
        multiline
        accessibilityLabel={section.title}
        minHeight={240}
        editable={editable}
        value={typed ?? sectionPlainText(section)}
        onChangeText={(text) =>
          form.set({ typedTexts: { ...form.getValues().typedTexts, [position]: text } })
        }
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
