import { apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';

export type NegotiationReview = {
  id: string;
  version: number;
  status: string;
  preview?: string | null;
};

export type NegotiationReviewDetail = {
  id: string;
  status: string;
  error?: string | null;
  payload?: {
    summary?: string | null;
    tone?: string | null;
    nextStep?: string | null;
    objections?: string[] | null;
    agreements?: string[] | null;
    risks?: string[] | null;
    lastContactByChannel?: string | null;
    disclaimer?: string | null;
  } | null;
};

export const fetchNegotiationReviews = (contactId: string) =>
  apiRequest<NegotiationReview[]>(path`/crm/contacts/${contactId}/negotiation-reviews`, 'GET');

export const fetchNegotiationReview = (contactId: string, reviewId: string) =>
  apiRequest<NegotiationReviewDetail>(
    path`/crm/contacts/${contactId}/negotiation-reviews/${reviewId}`,
    'GET',
  );

export const createNegotiationReview = (contactId: string) =>
  apiRequest<{ id: string }>(path`/crm/contacts/${contactId}/negotiation-reviews`, 'POST', {});
