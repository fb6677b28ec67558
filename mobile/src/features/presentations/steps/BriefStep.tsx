import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { type Form, useFormSelector, useFormValue } from '@/data/useRecordForm';
import { OptionsField } from '../OptionsField';
import {
  labelForType,
  labelForUsage,
  PRESENTATION_TYPES,
  PRESENTATION_USAGES,
} from '../presentationConstants';
import { type BriefFields, isBriefComplete } from '../wizard/useBrief';
import type { StepProps } from '../wizard/usePresentationWizard';

const TYPE_OPTIONS = PRESENTATION_TYPES.map(({ key, label }) => ({ id: key, label }));
const USAGE_OPTIONS = PRESENTATION_USAGES.map(({ key, label }) => ({ id: key, label }));

export function BriefStep({ wizard }: StepProps) {
  const { form, saveM } = wizard.brief;
  const type = useFormValue(form, 'type');
  const usageMode = useFormValue(form, 'usageMode');
  const isComplete = useFormSelector(form, isBriefComplete);
  if (!wizard.canWrite) return <BriefSummary form={form} />;
  return (
    <>
      <Card>
        <FormText form={form} name="title" label="Название" />
        <OptionsField
          label="Тип"
          title="Тип презентации"
          prompt="Выберите тип"
          options={TYPE_OPTIONS}
          selectedId={type}
          onSelect={(id) => form.set({ type: id })}
        />
        <OptionsField
          label="Формат"
          title="Формат"
          prompt="Выберите формат"
          options={USAGE_OPTIONS}
          selectedId={usageMode}
          onSelect={(id) => form.set({ usageMode: id })}
        />
      </Card>
      <Card>
        <FormText form={form} name="taskDescription" label="Описание задачи *" multiline />
        <FormText form={form} name="audience" label="Аудитория *" />
        <FormText form={form} name="goal" label="Цель *" />
      </Card>
      <Button
        wide
        title={saveM.isPending ? 'Сохранение…' : 'Сохранить бриф'}
        busy={saveM.isPending}
        onPress={() => saveM.mutate('stay')}
      />
      <Button
        wide
        variant="outline"
        title="Далее · Материалы"
        disabled={!isComplete}
        onPress={() => saveM.mutate('next')}
      />
    </>
  );
}

function BriefSummary({ form }: { form: Form<BriefFields> }) {
  const title = useFormValue(form, 'title');
  const taskDescription = useFormValue(form, 'taskDescription');
  const kind = useFormSelector(
    form,
    ({ type, usageMode }) => `${labelForType(type)} · ${labelForUsage(usageMode)}`,
  );
  return (
    <Card title={title || '—'} hint={kind}>
      <AppText>{taskDescription || 'Описание не заполнено'}</AppText>
    </Card>
  );
}
