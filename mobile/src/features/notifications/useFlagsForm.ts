import { useStore } from 'zustand';
import { forgetSent, useDrafts } from '@/lib/drafts';

/**
 * The fields of a form over a server record. They follow the record until the user changes them: a
 * refetch rewrites only what is untouched. Save only once the record is there; before that it would
 * be overwritten with what the user has never seen.
 */
export function useFlagsForm<Fields extends object>(
  record: Fields | null | undefined,
  empty: Fields,
) {
  const drafts = useDrafts<Partial<Fields>>({});
  const changes = useStore(drafts);
  return {
    values: { ...(record ?? empty), ...changes } as Fields,
    isChanged: Object.keys(changes).length > 0,
    set: (patch: Partial<Fields>) => drafts.setState(patch),
    /** After a save. */
    forgetSent: (sent: Partial<Fields>) => forgetSent(drafts, sent),
  };
}
