import ArrowRight from 'lucide-react-native/icons/arrow-right';
import { Button } from '@/components/controls/Button';
import { FormDate, FormText } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { FailedState } from '@/components/lists/ListState';
import { useFormReady, useFormSelector, useFormValue } from '@/data/useRecordForm';
import { ProposalTemplateOverrideSectionMobile } from '../ProposalTemplateOverrideSectionMobile';
import type { ProposalWizard } from './useProposalWizard';
import { changedTexts, followsCompany } from './wizardFields';

export function TitleStep({ wizard }: { wizard: ProposalWizard }) {
  const { form, templateQ, isSaving, next, storedOverride, chooseTemplate } = wizard.title;
  const isReady = useFormReady(form);
  const hasTitle = useFormSelector(form, ({ title }) => title.trim() !== '');
  const override = useFormValue(form, 'override');
  const useCompanyTemplate = followsCompany({
    useCompanyTemplate: useFormValue(form, 'useCompanyTemplate'),
    override,
  });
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
        useCompanyTemplate={useCompanyTemplate}
        onUseCompanyTemplateChange={chooseTemplate}
        override={{ ...storedOverride, ...override }}
        onOverrideChange={(next) => {
          const sent = form.isUnanswered() ? override : {};
          form.set({
            useCompanyTemplate: false,
            override: changedTexts(next, storedOverride, sent),
          });
        }}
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
        disabled={!hasTitle || !isReady}
        busy={isSaving}
        onPress={next}
      />
    </>
  );
}
