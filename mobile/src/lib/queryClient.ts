import { QueryClient } from '@tanstack/react-query';

/** The app's one cache of server data. */
export const queryClient = new QueryClient({
  defaultOptions: { queries: { retry: 1, staleTime: 30_000 } },
});
