import type { QueryKey } from '@tanstack/react-query';
import { useShallow } from 'zustand/react/shallow';
import { isRecord } from '@/format/looseValues';
import { ApiRequestError, requestsSent } from '@/lib/apiClient';
import { NoResponseError } from '@/lib/http';
import { revalidate } from '@/lib/queryClient';
import { createSessionStore } from '@/session/sessionStore';
import { watchSession } from '@/session/watchSession';
import { invalidate } from './invalidate';
import type { Entity, RecordName } from './keyFamilies';
import { ChangedMeanwhileError } from './layOver';

/** No request has a time limit, so a write that hangs must not hold up the next one for ever. */
const LONGEST_WAIT_MS = 30_000;

/** Actions that change no record have names of their own, which begin with this. */
export const NO_RECORD = '~';

/** An action, and the screen that it belongs to. */
export type Owner = { screen?: { isFocused: () => boolean } };

/**
 * The form whose text a write sends, or null for none, as when only the status changes: a card that
 * closes meanwhile asks about any other text. By default it may be any form of the record.
 */
export type Saved = { store: object } | null;

export type Write = {
  /** The name of the record, joined. */
  name: string;
  /** The other records that the same request changes. */
  others?: readonly string[];
  /** The action that started it, or null once its component has been unmounted. */
  owner: Owner | null;
  /** Where it was started, also once its action is gone. */
  screen?: Owner['screen'];
  input: unknown;
  saves?: Saved;
  startedAt: number;
  result: Promise<unknown>;
};

/** The writes that run or wait for their turn, oldest first. They outlive what has started them. */
export const useWrites = createSessionStore<{ all: readonly Write[] }>(() => ({ all: [] }));

export const nameOf = (record: RecordName) => record.join('/');

const isRunning = (record: RecordName) => (write: Write) => write.name === nameOf(record);

/** Since when the record is being changed, here or by a card that was closed meanwhile. */
export const useChangingSince = (record: RecordName) =>
  useWrites(({ all }) => all.find(isRunning(record))?.startedAt);

/** Also by a request that changes it beside others, once that has its turn. */
const isChangedBy =
  (records: readonly RecordName[]) => (write: Write, index: number, all: readonly Write[]) =>
    records.some(
      (record) =>
        isRunning(record)(write) ||
        (write.others?.includes(nameOf(record)) && !isQueued(write, index, all)),
    );

export const useIsChanging = (...records: readonly RecordName[]) =>
  useWrites(({ all }) => all.some(isChangedBy(records)));

/**
 * For handlers: how many writes of the record that may save this form run or wait for their turn,
 * without those that another screen has started. With `andLeft` those whose card has closed count as
 * well.
 */
export const countSaves = (
  record: RecordName,
  store: object,
  own: Owner['screen'],
  andLeft: boolean,
) =>
  useWrites
    .getState()
    .all.filter(isRunning(record))
    .filter(({ saves }) => saves === undefined || saves?.store === store)
    .filter(
      ({ owner, screen }) => screen === undefined || screen === own || (andLeft && owner === null),
    ).length;

/** For handlers. */
export const isChanging = (record: RecordName) => useWrites.getState().all.some(isRunning(record));

type Names = Pick<Write, 'name' | 'others'>;

const takeTurns = (a: Names, b: Names) =>
  [a.name, ...(a.others ?? [])].some((one) => one === b.name || b.others?.includes(one));

const isQueued = (write: Write, index: number, all: readonly Write[]) =>
  all.slice(0, index).some((ahead) => takeTurns(ahead, write));

/** For handlers: whether a write of the record waits for its turn, behind that of any record. */
export const isWaiting = (record: RecordName) =>
  useWrites.getState().all.some((...one) => isRunning(record)(one[0]) && isQueued(...one));

async function inTime<Result>(work: Promise<Result>, refusal: string) {
  let alarm: ReturnType<typeof setTimeout> | undefined;
  const tooLong = new Promise<never>((_, reject) => {
    alarm = setTimeout(() => reject(new Error(refusal)), LONGEST_WAIT_MS);
  });
  return Promise.race([work, tooLong]).finally(() => clearTimeout(alarm));
}

const ended = (writes: readonly Write[]) =>
  inTime(
    Promise.allSettled(writes.map(({ result }) => result)),
    'Предыдущее изменение ещё не завершено. Попробуйте немного позже.',
  );

/** Waits until the writes of the records that run now have ended, with or without success. */
export const afterWrites = (...records: readonly RecordName[]) =>
  ended(useWrites.getState().all.filter(isChangedBy(records)));

/** The same for all records of these entities, as for a file that lists them. */
export const afterWritesOf = (...entities: readonly Entity[]) =>
  ended(
    useWrites
      .getState()
      .all.filter(({ name }) => entities.some((entity) => `${name}/`.startsWith(`${entity}/`))),
  );

/**
 * What the action shows as running: its own writes, and those of actions that are gone or covered.
 * A module that is opened again gets a new screen, and the former one stays mounted below it.
 */
export const useWritesOf = (owner: Owner) =>
  useWrites(
    useShallow(({ all }) => all.filter((one) => one.owner === owner || isLeft(one, owner))),
  );

const isLeft = ({ owner }: Write, { screen }: Owner) =>
  !owner || (owner.screen !== screen && owner.screen?.isFocused() === false);

/** For handlers: whether any record is being changed. A download is busy, but changes nothing. */
export const isAnythingChanging = () =>
  useWrites
    .getState()
    .all.some(({ name }) => !name.startsWith(NO_RECORD) && !name.startsWith('download/'));

/** From now on the writes of an unmounted action belong to whoever shows their records. */
export const disown = (owner: Owner) =>
  useWrites.setState(({ all }) => ({
    all: all.some((one) => one.owner === owner)
      ? all.map((one) => (one.owner === owner ? { ...one, owner: null } : one))
      : all,
  }));

/** Lists the write while it runs. */
export function track<Result>(
  write: Omit<Write, 'startedAt' | 'result'>,
  run: () => Promise<Result>,
) {
  const startedAt = Date.now();
  const result = run();
  useWrites.setState(({ all }) => ({
    all: [...all, { ...write, screen: write.owner?.screen, startedAt, result }],
  }));
  const finish = () =>
    useWrites.setState(({ all }) => ({ all: all.filter((one) => one.result !== result) }));
  return result.finally(finish);
}

/** A write that was started on top of another one counts on what that one saves. */
const endOf = ({ result }: Write) =>
  inTime(
    result.catch(() => {
      throw new Error(
        'Предыдущее изменение не сохранено, поэтому это не отправлено. Проверьте данные и повторите.',
      );
    }),
    'Предыдущее изменение ещё не завершено, поэтому это не отправлено. Проверьте данные и повторите.',
  );

/**
 * A gateway's own page: the server behind it took too long, as an AI may, or broke off. The server's
 * own refusals are JSON.
 */
const isGatewayFailure = (failure: unknown): failure is ApiRequestError =>
  failure instanceof ApiRequestError &&
  (failure.status === 502 || failure.status === 504) &&
  !isRecord(failure.body);

/** True when the server may have done what the app couldn't hear of. */
export const mayHaveHappened = (failure: unknown) =>
  (failure instanceof NoResponseError || isGatewayFailure(failure)) && failure.method !== 'GET';

type WriteOptions = {
  owner?: Owner;
  input?: unknown;
  saves?: Saved;
  /** The other records that the same request changes. It takes turns with their writes too. */
  others?: readonly RecordName[];
  /**
   * What to refetch afterwards, also after a failure, because some of its steps may have been done.
   * By default the record's own entity, and nothing for work beside a record.
   */
  changes?: readonly Entity[];
  /** The write ends when these have been refetched. */
  shownIn?: readonly QueryKey[];
  onFailure?: (failure: unknown) => void;
};

/**
 * Runs a write once the earlier writes of the same record have ended, whichever screen started
 * them. It must not wait for another write of that record, which would wait for it in turn.
 */
export function writeInTurn<Result>(
  record: RecordName,
  run: () => Promise<Result>,
  { owner, input, saves, others = [], changes, shownIn, onFailure }: WriteOptions = {},
): Promise<Result> {
  const names = { name: nameOf(record), others: others.map(nameOf) };
  const ahead = useWrites.getState().all.filter((write) => takeTurns(names, write));
  const sessionEnded = watchSession();
  const entities = changes ?? (record.length > 2 ? [] : [record[0]]);
  const refetch = async () => {
    if (entities.length > 0) await invalidate(...entities);
  };

  const takeTurn = async () => {
    const sentBefore = requestsSent();
    try {
      if (ahead.length > 0) {
        // One after the other, as they run: each has its time, or the last of many would be refused.
        for (const write of ahead) await endOf(write);
        // What waited must not be sent with the next user's or company's token.
        if (sessionEnded()) throw new Error('Сеанс завершён.');
      }
      const result = await run();
      void refetch();
      // These requests are under way now. One that hangs must not keep the button busy for ever.
      if (shownIn) await inTime(revalidate(Date.now(), ...shownIn), '').catch(() => {});
      return result;
    } catch (failure) {
      onFailure?.(failure);
      // Any other refused check has changed nothing, and has shown nothing new.
      const isNews =
        ahead.length > 0 ||
        requestsSent() !== sentBefore ||
        failure instanceof ChangedMeanwhileError;
      // Busy until the data shows whether it has happened, or the user would do it again.
      if (mayHaveHappened(failure)) await refetch();
      else if (isNews) void refetch();
      throw failure;
    }
  };
  return track({ ...names, owner: owner ?? null, input, saves }, takeTurn);
}
