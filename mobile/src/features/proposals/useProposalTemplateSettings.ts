import { useQuery } from '@tanstack/react-query';
import {
  type ProposalFontMode,
  type ProposalTemplateSettings,
  type ProposalTemplateSettingsPatch,
  patchProposalTemplateSettings,
  uploadProposalTemplateBackground,
  uploadProposalTemplateLogo,
} from '@/api/proposalsApi';
import { alertDone } from '@/components/modals/systemAlert';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { decimalToInput, readDecimal } from '@/format/decimalInput';
import { AS_ALERT } from '@/lib/errorTexts';
import { cacheChange, refresh } from '@/lib/queryClient';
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

async function finish(text: string) {
  await refresh(proposalTemplateQuery.queryKey);
  alertDone(text);
}

export function useProposalTemplateSettings() {
  const templateQ = useQuery(proposalTemplateQuery);
  const form = useRecordForm({
    query: templateQ,
    toFields,
    empty: toFields({}),
    keptAs: 'proposal-template',
  });
  const saveM = useAction(
    async () => {
      await form.submit(async (fields) => {
        const patch = toPatch(fields);
        await patchProposalTemplateSettings(patch);
        cacheChange<ProposalTemplateSettings>(proposalTemplateQuery.queryKey, patch);
      });
      await finish('Шаблон коммерческого предложения сохранён');
    },
    { ...AS_ALERT, keptAs: 'proposal-template/save' },
  );
  const logoM = useLogoUpload('logo.png', async (uri, name, type) => {
    await uploadProposalTemplateLogo(uri, name, type);
    await finish('Логотип обновлён');
  });
  const bandM = useBandUpload(async (uri, name, type) => {
    await uploadProposalTemplateBackground(uri, name, type);
    await finish('Подложка обновлена (обрезана под колонтитул КП)');
  });
  return { templateQ, form, saveM, logoM, bandM };
}
