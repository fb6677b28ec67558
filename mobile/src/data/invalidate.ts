import type { QueryKey } from '@tanstack/react-query';
import { isUnder, refresh, refreshWhere } from '@/lib/queryClient';
import { type Entity, keyFamilies } from './keyFamilies';

/** Every change is an event in it. */
const CHRONICLE = ['chronicle'];

/**
 * Refetches everything that shows the entity, each query once, and never rejects. With `ownKeys` it
 * waits only for those, so that a slow query of a covered screen doesn't keep a button busy.
 */
export function invalidate(entity: Entity, ...ownKeys: readonly QueryKey[]) {
  const families = keyFamilies[entity];
  void refresh(CHRONICLE);
  if (ownKeys.length === 0) return refresh(...families);
  void refreshWhere((query) => isUnder(families, query) && !isUnder(ownKeys, query));
  return refresh(...ownKeys);
}
