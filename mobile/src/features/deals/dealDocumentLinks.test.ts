import type { DealDocumentLink } from '@/api/money/deals';
import { sortLinksNewestFirst } from './dealDocumentLinks';

test("a deal's documents are listed by their last change, undated ones last", () => {
  const links = [
    { id: 'may', createdAt: '2026-07-01', document: { updatedAt: '2026-05-01' } },
    { id: 'undated', document: null },
    { id: 'june', createdAt: '2026-06-01' },
  ] as DealDocumentLink[];
  expect(sortLinksNewestFirst(links).map(({ id }) => id)).toEqual(['june', 'may', 'undated']);
});
