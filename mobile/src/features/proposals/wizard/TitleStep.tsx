import ArrowRight from 'lucide-react-native/icons/arrow-right';
import { Button } from '@/components/controls/Button';
import { FormDate, FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { FailedState } from '@/components/lists/ListState';
import { useFormSelector, useFormValue } from '@/data/useRecordForm';
import { ProposalTemplateOverrideSectionMobile } from '../ProposalTemplateOverrideSectionMobile';
import type { ProposalWizard } from './useProposalWizard';

export function TitleStep({ wizard }: { wizard: ProposalWizard }) {
  const { form, templateQ, saveTitleM } = wizard;
  const hasTitle = useFormSelector(form, ({ title }) => title.trim() !== '');
  const followsCompany = useFormValue(form, 'useCompanyTemplate');
  const override = useFormValue(form, 'override');
  // The step is left when the save ends, so what was typed meanwhile would stay unsaved.
  const isSaving = saveTitleM.isPending;
  return (
    <>
      <Card>
        <FormText
          form={form}
          name="title"
          placeholder="Название коммерческого предложения"
          editable={!isSaving}
        />
        <FormDate form={form} name="validUntil" label="Действует до" disabled={isSaving} />
      </Card>
      <ProposalTemplateOverrideSectionMobile
        companyTemplate={templateQ.data}
        useCompanyTemplate={followsCompany}
        onUseCompanyTemplateChange={(chosen) => form.set({ useCompanyTemplate: chosen })}
        override={override}
        onOverrideChange={(next) => form.set({ override: next })}
        disabled={isSaving}
      />
      {templateQ.isError && !templateQ.data && (
        <FailedState
          text="Не удалось загрузить шаблон компании"
          busy={templateQ.isFetching}
          onRetry={templateQ.refetch}
        />
      )}
      <Button
        main
        iconAfter
        icon={ArrowRight}
        title="Далее"
        disabled={!hasTitle}
        busy={isSaving}
        onPress={() => saveTitleM.mutate()}
      />
    </>
  );
}
