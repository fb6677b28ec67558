import { refresh } from '@/lib/queryClient';
import { type Entity, keyFamilies } from './keyFamilies';

/** Every change is an event in it. */
const CHRONICLE = ['chronicle'];

/** Refetches everything that shows one of the entities, each query once, and never rejects. */
export function invalidate(...entities: readonly Entity[]) {
  void refresh(CHRONICLE);
  return refresh(...entities.flatMap((entity) => keyFamilies[entity]));
}
