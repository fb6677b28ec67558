import { getProposalTemplateSettings } from '@/api/proposalsApi';

/** The record that owns proposals. A host gives one of the first three ids. */
export type ProposalEntityContext = {
  crmContactId?: string;
  dealId?: string;
  projectId?: string;
  counterpartyId?: string | null;
  defaultTitle?: string;
};

export function listQueryKey({ crmContactId, dealId, projectId }: ProposalEntityContext) {
  if (crmContactId) return ['proposals', 'contact', crmContactId];
  if (dealId) return ['proposals', 'deal', dealId];
  if (projectId) return ['proposals', 'project', projectId];
  return ['proposals', 'entity', 'none'];
}

export const proposalTemplateQuery = {
  queryKey: ['proposal-template'],
  queryFn: getProposalTemplateSettings,
};
