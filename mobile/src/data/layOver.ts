import { isRecord } from '@/format/looseValues';
import { isEqual } from './isEqual';

const keyOf = (row: unknown) => (isRecord(row) ? row.id : row);

function layListOver(stored: unknown[], shown: unknown[], edited: unknown[]): unknown[] {
  const isKeyed = [stored, shown, edited].every((list) =>
    list.every((row) => keyOf(row) !== undefined),
  );
  // Nothing tells which row is which.
  if (!isKeyed) return edited;
  const rowsOf = (list: unknown[]) => new Map(list.map((row) => [keyOf(row), row]));
  const [wasStored, wasShown, isEdited] = [stored, shown, edited].map(rowsOf) as [
    Map<unknown, unknown>,
    Map<unknown, unknown>,
    Map<unknown, unknown>,
  ];
  const present = edited.filter((row) => !wasShown.has(keyOf(row)) || wasStored.has(keyOf(row)));
  const added = stored.filter((row) => !wasShown.has(keyOf(row)) && !isEdited.has(keyOf(row)));
  const merged = [
    ...present.map((row) => {
      const key = keyOf(row);
      return wasShown.has(key) ? layOver(wasStored.get(key), wasShown.get(key), row) : row;
    }),
    ...added,
  ];
  // Where nobody has moved a row, and all are stored by now, the order is no change either.
  const keysIn = (list: unknown[], other: Map<unknown, unknown>) =>
    list.map(keyOf).filter((key) => other.has(key));
  const isMoved = !isEqual(keysIn(edited, wasShown), keysIn(shown, isEdited));
  if (isMoved || merged.some((row) => !wasStored.has(keyOf(row)))) return merged;
  const order = [...wasStored.keys()];
  return merged.sort((a, b) => order.indexOf(keyOf(a)) - order.indexOf(keyOf(b)));
}

/**
 * What the user made of `shown`, laid over what is `stored` by now: a value that only somebody else
 * has changed stays theirs, also inside an object or a list that the server replaces whole.
 */
export function layOver<Value>(stored: Value, shown: Value, edited: Value): Value;
export function layOver(stored: unknown, shown: unknown, edited: unknown): unknown {
  if (isEqual(shown, edited)) return stored;
  if (isEqual(stored, shown)) return edited;
  if (Array.isArray(stored) && Array.isArray(shown) && Array.isArray(edited)) {
    return layListOver(stored, shown, edited);
  }
  if (isRecord(stored) && isRecord(edited)) {
    const before = isRecord(shown) ? shown : {};
    const names = Object.keys({ ...stored, ...edited });
    const values = names.map((name) => [name, layOver(stored[name], before[name], edited[name])]);
    return Object.fromEntries(values);
  }
  return edited;
}

/** Of a text: the server may only have tidied what was saved while the user typed on. */
export const changedByBoth = (stored: unknown, shown: unknown, edited: unknown) =>
  String(stored).trim() !== String(shown).trim() &&
  !isEqual(edited, shown) &&
  !isEqual(edited, stored);
