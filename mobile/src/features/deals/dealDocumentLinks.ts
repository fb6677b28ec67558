import type { DealDocumentLink } from '@/api/money/deals';
import { epochMs } from '@/format/epochMs';

export const stampOf = ({ document, createdAt }: DealDocumentLink) =>
  document?.updatedAt ?? document?.createdAt ?? createdAt;

export const documentIdOf = ({ documentId, document }: DealDocumentLink) =>
  documentId?.trim() || document?.id;

const timeOf = (link: DealDocumentLink) => epochMs(stampOf(link));

/** Links without a readable time come last. */
export const sortLinksNewestFirst = (links: readonly DealDocumentLink[]) =>
  [...links].sort((a, b) => timeOf(b) - timeOf(a));
