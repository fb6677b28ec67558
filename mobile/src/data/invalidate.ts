import { refresh } from '@/lib/queryClient';
import { type Entity, keyFamilies } from './keyFamilies';

/** Every change is an event in it. */
const CHRONICLE = ['chronicle'];

/** Refetches everything that shows the entity, each query once, and never rejects. */
export function invalidate(entity: Entity) {
  void refresh(CHRONICLE);
  return refresh(...keyFamilies[entity]);
}
