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

const SUMMARY_KEYS = ['name', 'title', 'email', 'amount', 'currency', 'type', 'status', 'inn'];

/** The few fields of a record by which people recognise it. */
export function summaryFields(record: object): Record<string, unknown> {
  const fields = record as Record<string, unknown>;
  const present = SUMMARY_KEYS.filter((key) => fields[key] !== undefined && fields[key] !== null);
  return Object.fromEntries(present.map((key) => [key, fields[key]]));
}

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
    payload: fields,
  });
}
