import type { DealDocumentStage } from '@/api/money/deals';
import type { Me } from '../../core/sessions';
import { Collection, type Stored } from '../../core/store';
import { counterparties } from '../counterparties';
import { BLANK_DOCUMENT, type Document, documents } from '../documents';

export type Deal = {
  name: string;
  counterpartyId: string;
  legalEntityId: string | null;
  amount: string | null;
  plannedExecutionAt: string | null;
  contractSignedAt: string | null;
  goodsRef: string | null;
  ownerUserId: string | null;
  /** Null: nobody has chosen one yet. */
  statusId: string | null;
};

export const deals = new Collection<Deal>();
export const dealStatuses = new Collection<{ name: string; order: number }>();

/** A document of a deal. The document itself outlives its place here. */
export const dealDocuments = new Collection<{
  dealId: string;
  documentId: string;
  stage: DealDocumentStage;
}>();

export const viewOfDeal = (deal: Stored<Deal>, { company }: Pick<Me, 'company'>) => ({
  ...deal,
  counterpartyName: counterparties.of(company).get(deal.counterpartyId)?.name ?? null,
  statusName: dealStatuses.of(company).get(deal.statusId)?.name ?? null,
});

type NewDocument = Pick<Document, 'title' | 'payload'> & {
  stage: DealDocumentStage;
  status?: Document['status'];
  projectId?: string | null;
  createdAt?: string;
};

/** A document of the deal: it is listed in the registry and in the deal. */
export function newDocument(
  deal: Stored<Deal>,
  { company, user }: Pick<Me, 'company' | 'user'>,
  { stage, ...fields }: NewDocument,
) {
  const document = documents.of(company).insert({
    ...BLANK_DOCUMENT,
    type: stage,
    legalEntityId: deal.legalEntityId,
    counterpartyId: deal.counterpartyId,
    createdByUserId: user.id,
    ...fields,
  });
  dealDocuments.of(company).insert({ dealId: deal.id, documentId: document.id, stage });
  return document;
}
