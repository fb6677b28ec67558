import { useQuery } from '@tanstack/react-query';
import {
  getProposalTemplateSettings,
  type ProposalFontMode,
  type ProposalTemplateSettings,
  type ProposalTemplateSettingsPatch,
  patchProposalTemplateSettings,
  uploadProposalTemplateBackground,
  uploadProposalTemplateLogo,
} from '@/api/proposalsApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { decimalToInput, readDecimal } from '@/format/decimalInput';
import { alertDone } from '@/toast/systemAlert';
import { useBandUpload, useLogoUpload } from './imageUploads';
import { proposalTemplateQuery } from './proposalQueries';

export const DEFAULT_ACCENT = '#1a365d';
const DEFAULT_MARGIN_MM = 17;

export const MARGIN_LABELS = {
  marginTopMm: 'Верхнее поле',
  marginBottomMm: 'Нижнее поле',
  marginLeftMm: 'Левое поле',
  marginRightMm: 'Правое поле',
};
export type MarginName = keyof typeof MARGIN_LABELS;

function toFields(template: ProposalTemplateSettings) {
  const contact = template.defaultContactPersonJson;
  const margin = (name: MarginName) => decimalToInput(template[name] ?? DEFAULT_MARGIN_MM);
  const fontMode: ProposalFontMode =
    template.fontMode === 'company_arial' ? 'company_arial' : 'liberation_sans';
  return {
    headerText: template.headerText ?? '',
    accentColor: template.accentColor || DEFAULT_ACCENT,
    footerText: template.footerText ?? '',
    name: String(contact?.name ?? ''),
    phone: String(contact?.phone ?? ''),
    email: String(contact?.email ?? ''),
    marginTopMm: margin('marginTopMm'),
    marginBottomMm: margin('marginBottomMm'),
    marginLeftMm: margin('marginLeftMm'),
    marginRightMm: margin('marginRightMm'),
    fontMode,
  };
}

export type TemplateFields = ReturnType<typeof toFields>;

function toPatch(fields: TemplateFields): ProposalTemplateSettingsPatch {
  const margin = (name: MarginName) =>
    readDecimal(fields[name], `${MARGIN_LABELS[name]}: введите число`) ?? DEFAULT_MARGIN_MM;
  return {
    headerText: fields.headerText || null,
    accentColor: fields.accentColor.trim() || null,
    footerText: fields.footerText || null,
    defaultContactPersonJson: {
      name: fields.name || null,
      phone: fields.phone || null,
      email: fields.email || null,
    },
    marginTopMm: margin('marginTopMm'),
    marginBottomMm: margin('marginBottomMm'),
    marginLeftMm: margin('marginLeftMm'),
    marginRightMm: margin('marginRightMm'),
    fontMode: fields.fontMode,
  };
}

const record = ['proposalTemplate'] as const;

export function useProposalTemplateSettings() {
  const templateQ = useQuery(proposalTemplateQuery);
  const form = useRecordForm({
    record,
    keptAs: 'proposal-template',
    query: templateQ,
    toFields,
    empty: toFields({}),
  });
  const saveM = useAction(
    async () => {
      await form.saveAll(getProposalTemplateSettings, toPatch, patchProposalTemplateSettings);
      alertDone('Шаблон коммерческого предложения сохранён');
    },
    { report: 'alert', record },
  );
  const logoM = useLogoUpload('logo.png', ['proposalTemplate', 'logo'], async (uri, name, type) => {
    await uploadProposalTemplateLogo(uri, name, type);
    alertDone('Логотип обновлён');
  });
  const bandM = useBandUpload(['proposalTemplate', 'background'], async (uri, name, type) => {
    await uploadProposalTemplateBackground(uri, name, type);
    alertDone('Подложка обновлена (обрезана под колонтитул КП)');
  });
  return { templateQ, form, saveM, logoM, bandM };
}
