import { useQuery } from '@tanstack/react-query';
import { useModuleAccess } from '@/access/useModuleAccess';
import { type CrmContact, type CrmPipeline, listCrmContacts, listCrmPipelines } from '@/api/crmApi';
import { asItems } from '@/lib/asItems';

export type CrmFunnelStage = { id: string; name: string; color: string | null; count: number };

export type CrmFunnelSummary = {
  loading: boolean;
  error: boolean;
  /** False until the contacts have loaded: the counts are then no facts. */
  isCounted: boolean;
  pipelineName: string | null;
  stages: CrmFunnelStage[];
  total: number;
  wonStageName: string | null;
  /** A whole percentage. */
  conversion: number | null;
};

const WON = /успеш|выигр|оплач|заключ|продаж[аи] закрыт|won/i;

export function funnelOf(pipelines?: CrmPipeline[], contacts?: Pick<CrmContact, 'stageId'>[]) {
  const pipeline = asItems(pipelines).find(({ isDefault }) => isDefault) ?? asItems(pipelines)[0];
  const stages = [...asItems(pipeline?.stages)]
    .sort((a, b) => a.orderIndex - b.orderIndex)
    .map(({ id, name, color }) => ({
      id,
      name,
      color: color || null,
      count: asItems(contacts).filter(({ stageId }) => stageId === id).length,
    }));
  const total = stages.reduce((sum, { count }) => sum + count, 0);
  const won = stages.find(({ name }) => WON.test(name)) ?? stages.at(-1);
  return {
    pipelineName: pipeline?.name ?? null,
    stages,
    total,
    wonStageName: won?.name ?? null,
    conversion: won && total > 0 ? Math.round((won.count / total) * 100) : null,
  };
}

export function useMobileCrmFunnel(): CrmFunnelSummary {
  const enabled = useModuleAccess().canReadModule('crm');
  const pipelinesQ = useQuery({
    queryKey: ['crmPipelines'],
    queryFn: () => listCrmPipelines(),
    retry: false,
    enabled,
  });
  const contactsQ = useQuery({
    queryKey: ['crmContacts'],
    queryFn: () => listCrmContacts(),
    retry: false,
    enabled,
  });
  return {
    ...funnelOf(pipelinesQ.data, contactsQ.data),
    loading: pipelinesQ.isLoading || contactsQ.isLoading,
    error: pipelinesQ.isError || contactsQ.isError,
    isCounted: pipelinesQ.data !== undefined && contactsQ.data !== undefined,
  };
}
