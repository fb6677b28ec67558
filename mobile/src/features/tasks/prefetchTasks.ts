import { prefetch } from '@/lib/queryClient';
import { NO_FILTERS } from './state/useTaskFilters';
import { pageQuery, summaryQuery } from './state/useTaskList';

/** Prefetches the unfiltered first page and its counters. */
export async function prefetchTasks() {
  await Promise.all([
    prefetch(pageQuery(NO_FILTERS, false)),
    prefetch(summaryQuery(NO_FILTERS, false)),
  ]);
}
