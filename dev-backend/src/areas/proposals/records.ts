import type * as api from '@/api/proposalsApi';
import { Collection } from '../../core/store';

export type Proposal = {
  title: string;
  status: api.ProposalStatus;
  legacyFreeform: boolean;
  validUntil: string | null;
  crmContactId: string | null;
  dealId: string | null;
  projectId: string | null;
  counterpartyId: string | null;
  bodyJson: api.ProposalBodyJson | null;
  templateOverrideJson: api.ProposalTemplateOverride | null;
  backgroundFileId: string | null;
  hasDocx: boolean;
};

export type Template = Partial<api.ProposalTemplateSettingsPatch> & {
  logoFileId?: string;
  backgroundFileId?: string;
};

export const proposals = new Collection<Proposal>();
export const proposalTemplates = new Collection<Template>();

export const BLANK_PROPOSAL: Omit<Proposal, 'title'> = {
  status: 'draft',
  legacyFreeform: false,
  validUntil: null,
  crmContactId: null,
  dealId: null,
  projectId: null,
  counterpartyId: null,
  bodyJson: null,
  templateOverrideJson: null,
  backgroundFileId: null,
  hasDocx: false,
};

export function templateOf(company: { id: string }) {
  const table = proposalTemplates.of(company);
  return table.all()[0] ?? table.insert({});
}
