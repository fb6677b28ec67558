import type { Entity } from './keyFamilies';
import { writeInTurn } from './writes';

/**
 * For a flag that only one record of its kind has, and that moves when another one gets it: the
 * writes that set it take turns, whichever record they are for. Undefined leaves the flag alone.
 */
export const setDefaultInTurn = <Result>(
  entity: Entity,
  isDefault: boolean | undefined,
  send: () => Promise<Result>,
) => (isDefault === undefined ? send() : writeInTurn([entity, 'default'], send, { changes: [] }));
