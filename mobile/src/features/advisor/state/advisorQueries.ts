import { queryOptions } from '@tanstack/react-query';
import {
  getAdvisorLimits,
  listAdvisorDialogs,
  listAdvisorMessages,
  listAdvisorSignals,
} from '@/api/advisorApi';

export const advisorQueries = {
  dialogs: queryOptions({
    queryKey: ['advisorDialogs'],
    queryFn: () => listAdvisorDialogs(30, 0),
  }),
  messages: (dialogId: string | null) =>
    queryOptions({
      queryKey: ['advisorMessages', dialogId],
      queryFn: () => listAdvisorMessages(dialogId ?? '', 120, 0),
      enabled: dialogId !== null,
    }),
  limits: (dialogId: string | null) =>
    queryOptions({
      queryKey: ['advisorLimits', dialogId],
      queryFn: () => getAdvisorLimits(dialogId ?? undefined),
    }),
  signals: queryOptions({
    queryKey: ['advisorSignals'],
    queryFn: () => listAdvisorSignals(false),
  }),
};
