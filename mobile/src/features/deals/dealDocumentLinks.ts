import type { DealDocumentLink } from '@/api/money/deals';

export const stampOf = ({ document, createdAt }: DealDocumentLink) =>
  document?.updatedAt ?? document?.createdAt ?? createdAt;

const timeOf = (link: DealDocumentLink) => Date.parse(stampOf(link) ?? '') || 0;

/** Links without a readable time come last. */
export const sortLinksNewestFirst = (links: readonly DealDocumentLink[]) =>
  [...links].sort((a, b) => timeOf(b) - timeOf(a));
