import { View } from 'react-native';
import type { ProposalTemplateOverride, ProposalTemplateSettings } from '@/api/proposalsApi';
import { Hint } from '@/components/display/Hint';
import { Notice } from '@/components/display/Notice';
import { Field } from '@/components/fields/Field';
import { Card } from '@/components/layout/Card';
import { CardPart } from '@/components/layout/CardPart';
import { ChoiceRow } from './ChoiceRow';

type Props = {
  /** Absent until it has loaded. */
  companyTemplate?: ProposalTemplateSettings;
  useCompanyTemplate: boolean;
  onUseCompanyTemplateChange: (use: boolean) => void;
  override: ProposalTemplateOverride;
  onOverrideChange: (override: ProposalTemplateOverride) => void;
  disabled?: boolean;
};

function templateSummary({ headerText, footerText }: ProposalTemplateSettings) {
  const lines = [headerText && `Шапка: ${headerText}`, footerText && `Подвал: ${footerText}`];
  return (
    lines.filter(Boolean).join('\n') ||
    'Шаблон компании не заполнен — будет использовано оформление по умолчанию.'
  );
}

/** Chooses between the company's template and texts of this one proposal. */
export function ProposalTemplateOverrideSectionMobile({
  companyTemplate,
  useCompanyTemplate: followsCompany,
  onUseCompanyTemplateChange,
  override,
  onOverrideChange,
  disabled,
}: Props) {
  const template = companyTemplate ?? {};
  const contact = template.defaultContactPersonJson;
  const bind = (name: keyof ProposalTemplateOverride) => ({
    value: override[name] ?? '',
    editable: !disabled,
    onChangeText: (text: string) => onOverrideChange({ ...override, [name]: text }),
  });
  return (
    <Card title="Оформление коммерческого предложения">
      <View accessibilityRole="radiogroup">
        <ChoiceRow
          kind="radio"
          label="Использовать шаблон компании"
          checked={followsCompany}
          disabled={disabled}
          onPress={() => onUseCompanyTemplateChange(true)}
        />
        <ChoiceRow
          kind="radio"
          label="Переопределить для этого коммерческого предложения"
          checked={!followsCompany}
          disabled={disabled}
          onPress={() => onUseCompanyTemplateChange(false)}
        />
      </View>
      {followsCompany ? (
        <Hint>{templateSummary(template)}</Hint>
      ) : (
        <>
          <Notice text="Изменения применяются только к этому коммерческому предложению и не меняют глобальные настройки компании." />
          <Field
            multiline
            label="Шапка"
            placeholder={template.headerText ?? ''}
            {...bind('headerText')}
          />
          <Field
            multiline
            label="Подвал"
            placeholder={template.footerText ?? ''}
            {...bind('footerText')}
          />
          <CardPart title="Контактное лицо в коммерческом предложении">
            <Field label="ФИО" placeholder={contact?.name ?? 'ФИО'} {...bind('name')} />
            <Field label="Телефон" placeholder={contact?.phone ?? 'Телефон'} {...bind('phone')} />
            <Field
              label="E-mail"
              placeholder={contact?.email ?? 'E-mail'}
              keyboardType="email-address"
              autoCapitalize="none"
              {...bind('email')}
            />
          </CardPart>
        </>
      )}
    </Card>
  );
}
