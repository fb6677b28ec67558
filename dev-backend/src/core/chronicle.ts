import { userName } from './accounts';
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

/** The app shows four fields of an event: the last one says who did it. */
export const chroniclePayload = (userId: string, fields: Record<string, unknown> = {}) =>
  Object.fromEntries([...Object.entries(fields).slice(0, 3), ['user', userName(userId)]]);

export function chronicle(
  me: Pick<Me, 'company' | 'user'>,
  entityType: string,
  action: string,
  entityId: string | null = null,
  fields: Record<string, unknown> = {},
) {
  chronicleEvents.of(me.company).insert({
    entityType,
    entityId,
    action,
    userId: me.user.id,
    payload: chroniclePayload(me.user.id, fields),
  });
}
