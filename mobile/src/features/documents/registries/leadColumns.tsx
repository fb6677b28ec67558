import type { CrmRegistryRow } from '@/api/crmApi';
import { AppText } from '@/components/display/AppText';
import type { TableColumn } from '@/components/lists/DataTable';
import { formatDateRuShort } from '@/format/formatDateRuShort';
import { formatMinuteRu } from '@/format/formatDateTimeRu';
import { labelOf } from '@/format/labelOf';

export const leadPersonKindRu = { legal: 'Юр. лицо', individual: 'Физ. лицо' };
const leadProposalSummaryRu = { draft: 'Черновик', sent: 'Отправлено' };

/** A timestamp names its day in UTC, where a lead of this morning is from yesterday. */
const localDay = (value: string | null | undefined) =>
  value?.includes('T') ? formatMinuteRu(value).split(',')[0] : formatDateRuShort(value);

function proposalText({ proposalStatusSummary: summary, lastProposalAt }: CrmRegistryRow) {
  if (!summary || summary === 'none') return '—';
  const label = labelOf(leadProposalSummaryRu, summary);
  return lastProposalAt ? `${label} ${localDay(lastProposalAt)}` : label;
}

export const leadColumns: TableColumn<CrmRegistryRow>[] = [
  { title: 'Дата', width: 96, cell: (lead) => localDay(lead.createdAt) },
  {
    title: 'Лид',
    width: 170,
    cell: (lead) => (
      <AppText kind="second" tone="brand600" numberOfLines={2}>
        {lead.name}
      </AppText>
    ),
  },
  { title: 'Коммерческое предложение', width: 130, cell: proposalText },
  {
    title: 'Физ/юр',
    width: 96,
    cell: ({ personKind }) => (personKind ? labelOf(leadPersonKindRu, personKind) : '—'),
  },
  { title: 'Телефон', width: 150, cell: (lead) => lead.phone ?? '—' },
  { title: 'Почта', width: 200, cell: (lead) => lead.email ?? '—' },
  { title: 'Контрагент', width: 170, cell: (lead) => lead.counterpartyName ?? '—' },
  { title: 'Сделка', width: 170, cell: (lead) => lead.dealName ?? '—' },
  { title: 'Проект', width: 170, cell: (lead) => lead.projectName ?? '—' },
  { title: 'Статус', width: 140, cell: (lead) => lead.stageName ?? '—' },
];
