import type { Me } from './sessions';
import { Collection } from './store';

export type ChronicleEvent = {
  entityType: string;
  entityId: string | null;
  action: string;
  userId: string | null;
  payload: Record<string, unknown> | null;
};

export const chronicleEvents = new Collection<ChronicleEvent>();

const TELLING_KEYS = ['name', 'title', 'email', 'amount', 'currency', 'type', 'status', 'inn'];

/** The few fields of a record by which people recognise it. */
export function tellingFields(record: object): Record<string, unknown> {
  const fields = record as Record<string, unknown>;
  const told = TELLING_KEYS.filter((key) => fields[key] !== undefined && fields[key] !== null);
  return Object.fromEntries(told.map((key) => [key, fields[key]]));
}

export function chronicle(
  me: Pick<Me, 'company' | 'user'>,
  entityType: string,
  action: string,
  entityId: string | null = null,
  payload: Record<string, unknown> | null = null,
) {
  chronicleEvents
    .of(me.company)
    .insert({ entityType, entityId, action, userId: me.user.id, payload });
}
