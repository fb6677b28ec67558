// The built-ins after ES2022 that Hermes has. It lacks `toSorted`, `groupBy`, `Array.fromAsync` and
// the iterator helpers, which work in jest and in the browser and would crash only on a phone.

interface ReadonlyArray<T> {
  findLast<S extends T>(test: (item: T, index: number) => item is S): S | undefined;
  findLast(test: (item: T, index: number) => unknown): T | undefined;
  findLastIndex(test: (item: T, index: number) => unknown): number;
  toReversed(): T[];
  toSpliced(start: number, deleteCount?: number, ...items: T[]): T[];
  with(index: number, item: T): T[];
}

interface Array<T> {
  findLast<S extends T>(test: (item: T, index: number) => item is S): S | undefined;
  findLast(test: (item: T, index: number) => unknown): T | undefined;
  findLastIndex(test: (item: T, index: number) => unknown): number;
  toReversed(): T[];
  toSpliced(start: number, deleteCount?: number, ...items: T[]): T[];
  with(index: number, item: T): T[];
}
