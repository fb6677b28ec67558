import { isRecord, trimmedText } from '@/format/looseValues';
import { queryClient } from '@/lib/queryClient';
import { watchResponses } from '@/lib/watchResponses';
import { createSessionStore } from '@/session/sessionStore';
import { namesOf } from './formEdits';

type Row = Record<string, unknown> & { id: string };

/** By id, the names of records that have left a list since: deleted, archived or moved elsewhere. */
export const useGoneRecords = createSessionStore<Record<string, string>>(() => ({}));

/** For a choice: nothing shows it any more. It may have left another list only, as one by status. */
export const useHasLeft = (id: string, options: readonly { id: string }[]) =>
  useGoneRecords((gone) => id in gone) && !options.some((option) => option.id === id);

const isRow = (row: unknown): row is Row => isRecord(row) && typeof row.id === 'string';

const nameOf = ({ name, title, user }: Row) =>
  trimmedText(name) || trimmedText(title) || (isRecord(user) ? trimmedText(user.name) : '');

/** The rows of a response: bare, by pages, or under members such as `items`. */
function rowsOf(data: unknown): Row[] {
  if (Array.isArray(data)) return data.flatMap((one) => (isRow(one) ? [one] : rowsOf(one)));
  return isRecord(data) && !isRow(data)
    ? Object.values(data).flatMap((one) => (Array.isArray(one) ? rowsOf(one) : []))
    : [];
}

const lists = watchResponses(rowsOf, ({ state }, rows, before = []) => {
  const ids = new Set(rows.map(({ id }) => id));
  // New rows may only have pushed the last ones of a full page to the next. A bare list has no pages.
  const isPage = !Array.isArray(state.data);
  const isFullPage = isPage && rows.length >= before.length && rows.length % 10 === 0;
  const end = isFullPage ? before.findLastIndex(({ id }) => ids.has(id)) : before.length;
  const left = before.slice(0, end + 1).filter(({ id }) => !ids.has(id));
  if (left.length > 0) {
    useGoneRecords.setState(Object.fromEntries(left.map((row) => [row.id, nameOf(row)])));
  }
  forget((id) => ids.has(id));
});

function forget(isBack: (id: string) => boolean) {
  const all = Object.entries(useGoneRecords.getState());
  const gone = all.filter(([id]) => !isBack(id));
  if (gone.length < all.length) useGoneRecords.setState(Object.fromEntries(gone), true);
}

/** What is chosen only now can be chosen, as an archived project by a link to it. */
export function allowChoices<Fields extends object>(chosen: Partial<Fields>, before: () => Fields) {
  if (Object.keys(useGoneRecords.getState()).length === 0) return;
  const known = Object.values(before()).flat();
  const ids = Object.values(chosen).flat();
  forget((id) => ids.includes(id) && !known.includes(id));
}

/** It may have left one list, as one by status, and stand in another that is in sight. */
function isGone(id: unknown): id is string {
  if (typeof id !== 'string' || !(id in useGoneRecords.getState())) return false;
  return !queryClient
    .getQueryCache()
    .findAll({ type: 'active' })
    .some((query) => lists.get(query)?.some((row) => row.id === id));
}

/**
 * For a form that is being sent: the user's changes of `base`. What somebody has deleted since it was
 * chosen is no longer shown, so it leaves a list of choices. A single one has to be made again.
 */
export function checkChoices<Fields extends object>(edits: Partial<Fields>, base: Fields) {
  const check = (value: unknown, stored: unknown): unknown => {
    if (Array.isArray(value)) {
      return value.filter((one) => !isGone(one) || (Array.isArray(stored) && stored.includes(one)));
    }
    if (isRecord(value)) {
      for (const [name, one] of Object.entries(value)) check(one, isRecord(stored) && stored[name]);
    } else if (value !== stored && isGone(value)) {
      const name = useGoneRecords.getState()[value];
      throw new Error(`${name ? `«${name}»` : 'Выбранного'} больше нет в списке. Выберите другое.`);
    }
    return value;
  };
  const names = namesOf(edits as Fields);
  return Object.fromEntries(
    names.map((name) => [name, check(edits[name], base[name])]),
  ) as Partial<Fields>;
}
