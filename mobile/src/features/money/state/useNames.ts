import { useMemo } from 'react';

type Named = { id: string; name: string };
const NONE: never[] = [];

/** Names by id; the same map until a list changes, as thousands of rows read it. */
export const useNames = (records: readonly Named[], more: readonly Named[] = NONE) =>
  useMemo(() => new Map([...records, ...more].map(({ id, name }) => [id, name])), [records, more]);
