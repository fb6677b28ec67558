import { isEqual } from './isEqual';
import { beforeChanges, layVisiblyOver } from './layOver';

export type FormState<Fields> = {
  /** The fields that the user has touched. */
  edits: Partial<Fields>;
  /** What the last save sent. It stands in for the record until that has arrived from the cache. */
  saved: { values: Partial<Fields>; over: unknown; at: number } | null;
  /** The record that the edits belong to. A newer one may arrive while the card is closed. */
  seen: { data: unknown; baseOf: (state: FormState<Fields>) => Fields } | null;
  /** The edits that are being sent. */
  sending: Partial<Fields> | null;
  /** The edits whose sending got no response in this opening. */
  unanswered: Partial<Fields> | null;
  /** What earlier ones sent that got no response either. Any of it may be stored. */
  lostBefore: readonly unknown[];
  /** The last sending that could have worked got no response, whatever another opening has sent since. */
  isUnanswered: boolean;
  /** The record has been created, and no field has been touched since. */
  isSpent: boolean;
  /** How many times it has been sent with success. */
  timesSent: number;
};

export const namesOf = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

export function pick<Fields>(
  fields: Partial<Fields>,
  keeps: (name: keyof Fields, value: unknown) => boolean,
) {
  const entries = Object.entries(fields).filter(([name, value]) =>
    keeps(name as keyof Fields, value),
  );
  return Object.fromEntries(entries) as Partial<Fields>;
}

export const remaining = <Fields extends object>(fields: Fields) =>
  Object.keys(fields).length > 0 ? fields : null;

export const changesOf = <Fields>(edits: Partial<Fields>, base: Fields) =>
  pick(edits, (name) => !isEqual(edits[name], base[name]));

/** The user's changes of a record, which a save without a response may have replaced. */
export function changesIn<Fields extends object>(
  { edits, unanswered }: FormState<Fields>,
  base: Fields,
) {
  return changesOf(edits, beforeChanges(base, { ...base, ...edits }, unanswered));
}

function plainText(value: unknown) {
  if (typeof value !== 'string') return value;
  const text = value.replaceAll(/\s/g, '');
  const [, phone] = /^(?:\+7|8)(\d{10})$/.exec(text.replaceAll(/[()-]/g, '')) ?? [];
  if (phone) return `+7${phone}`;
  const number = Number(text.replace(',', '.'));
  // A bank account has more digits than a number holds.
  return text !== '' && Math.abs(number) <= Number.MAX_SAFE_INTEGER ? String(number) : text;
}

/** The server stores prices and hours in hundredths, and a form may show "33.30" as "33,3". */
function isRounded(sent: unknown, stored: unknown) {
  const [text, kept] = [String(plainText(sent)), String(plainText(stored))];
  const isFiner = /\.\d{3}/.test(text) && !/\.\d{3}/.test(kept);
  return isFiner && Math.abs(Number(text) - Number(kept)) < 0.005001;
}

/**
 * The server may write what was sent with other spaces, "700.00" for "700", "33.33" for "33,333" or
 * "+79000000000" for "8 (900) 000-00-00".
 */
export const isSameText = (sent: unknown, stored: unknown) =>
  isEqual(plainText(sent), plainText(stored)) || isRounded(sent, stored);

/**
 * The user's changes over a newer record. What was typed back to the old value, or is stored by now,
 * is no change any more: kept, it would undo a colleague's next one.
 */
export function keepChanges<Fields extends object>(
  state: FormState<Fields>,
  before: Fields,
  now: Fields,
  /** A save asks before it replaces somebody else's value there. */
  isGuarded: (one: keyof Fields) => boolean,
): Partial<FormState<Fields>> {
  const { edits, sending, unanswered } = state;
  const names = namesOf(edits);
  if (names.length === 0) return state;
  /** What was sent where the user has typed something else since: on, or back. */
  const retypedFrom = (one: keyof Fields) =>
    [unanswered, sending].flatMap((own) =>
      own && one in own && !isEqual(own[one], edits[one]) ? [own[one]] : [],
    );
  const isRetyped = (one: keyof Fields) => retypedFrom(one).length > 0;
  const isSending = (one: keyof Fields) => sending !== null && one in sending;
  /** A newer record says nothing about what was sent as long as it has the same value as before. */
  const isUnknown = (one: keyof Fields) =>
    isRetyped(one) && (isSending(one) || isEqual(now[one], before[one]));
  /** The user has sent it before, and may have typed another one since. */
  const isOwn = (one: keyof Fields) =>
    [unanswered, sending].some((own) => own && one in own && isSameText(own[one], now[one]));
  /**
   * After a save without a response, a text that differs from the one before it is what was sent, as
   * the server writes it, or newer than that, unless an earlier save had sent it.
   */
  const isOutdated = (one: keyof Fields) =>
    unanswered !== null &&
    one in unanswered &&
    !isSending(one) &&
    !isRetyped(one) &&
    typeof now[one] !== 'object' &&
    !isSameText(before[one], now[one]) &&
    (isOwn(one) ||
      (!isGuarded(one) && !state.lostBefore.some((text) => isSameText(text, now[one]))));
  const merged = names.map((one) => {
    if (isOutdated(one)) return [one, now[one]];
    const isWhole = typeof now[one] !== 'object';
    // The old text too, typed back during a save or after a lost one, is the user's.
    const isKept =
      isRetyped(one) &&
      (isEqual(now[one], before[one]) || (isWhole && (isSending(one) || isGuarded(one))));
    if (isOwn(one) || isKept) return [one, edits[one]];
    // Of a list or an object a part may have been typed back, since either sending.
    const shown = (isWhole ? [] : retypedFrom(one)).reduce<unknown>(
      (parts, own) => layVisiblyOver<unknown>(parts, edits[one], own),
      before[one],
    );
    return [one, layVisiblyOver(now[one], shown, edits[one])];
  });
  /** What was sent, with a colleague's parts of it: they would count as the user's otherwise. */
  const follow = (fields: Partial<Fields>) => {
    const followed = namesOf(fields as Fields).map((one) => [
      one,
      typeof now[one] === 'object'
        ? layVisiblyOver(now[one], before[one], fields[one])
        : fields[one],
    ]);
    return Object.fromEntries(followed) as Partial<Fields>;
  };
  // While a save is under way, the old value too is a change of what it sends.
  const kept = pick(
    Object.fromEntries(merged) as Partial<Fields>,
    (one, value) => isUnknown(one) || !isEqual(value, now[one]),
  );
  return {
    edits: kept,
    sending: sending && follow(sending),
    unanswered: unanswered && pick(follow(unanswered), (one) => one in kept),
  };
}

/**
 * What a save without a response may have changed, with what an earlier one (`lost`) may have: the old
 * value, typed back since then, is not what is stored if the later one never arrived.
 */
export function lostOf<Fields extends object>(
  sent: Partial<Fields>,
  base: Fields,
  lost: Partial<Fields> | null,
) {
  const fields = namesOf(sent as Fields).map((one) => [
    one,
    lost && one in lost ? layVisiblyOver<unknown>(lost[one], base[one], sent[one]) : sent[one],
  ]);
  return Object.fromEntries(fields) as Partial<Fields>;
}
