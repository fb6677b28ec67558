import { replaceEqualDeep } from '@tanstack/react-query';

/** By content, for what travels as JSON. */
export const isEqual = (a: unknown, b: unknown) => Object.is(replaceEqualDeep(a, b), a);
