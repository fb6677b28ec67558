import { createStore, type StoreApi } from 'zustand';
import { createSessionStore } from '@/session/sessionStore';
import { type FormState, pick, remaining } from './formEdits';

export type SentForm = { name: string; isNew: boolean; store: object; getChanges: () => object };

/** The forms that are being sent, and those whose card closed before that ended well; newest last. */
const useSentForms = createSessionStore<{ all: readonly SentForm[] }>(
  () => ({ all: [] }),
  ({ all }) => all.some(({ getChanges }) => remaining(getChanges()) !== null),
);

/**
 * Another opening may have a form of its own there. Of a stored record it is kept as long as it has
 * a field that the newer one lacks.
 */
export function keepSent(sent: SentForm, isKept = true) {
  const changes = sent.getChanges();
  const isReplaced = ({ name, getChanges }: SentForm) =>
    isKept &&
    !sent.isNew &&
    name === sent.name &&
    Object.keys(getChanges()).every((one) => one in changes);
  const others = useSentForms
    .getState()
    .all.filter((one) => one.store !== sent.store && !isReplaced(one));
  useSentForms.setState({ all: isKept ? [...others, sent] : others });
}

export const isSentForm = (store: object) =>
  useSentForms.getState().all.some((sent) => sent.store === store);

/** How many mounted forms share a store: a push may open a record again while it is being saved. */
export const mountedForms = new WeakMap<object, number>();

export function countForms(store: object, change: 1 | -1) {
  const count = (mountedForms.get(store) ?? 0) + change;
  mountedForms.set(store, count);
  return count;
}

type ContinuedForm = { name: string; store: object; routeKey?: string };

/** The mounted forms that the next opening of their module goes on with; newest last. */
const useContinuedForms = createSessionStore<{ all: readonly ContinuedForm[] }>(() => ({
  all: [],
}));

export function noteContinued(form: ContinuedForm) {
  useContinuedForms.setState(({ all }) => ({ all: [...all, form] }));
  return () =>
    useContinuedForms.setState(({ all }) => ({ all: all.filter((one) => one !== form) }));
}

/** Whether a screen below has the same text: then leaving this one loses nothing. */
export const isOnLowerScreen = ({ store }: { store?: object }, routeKey?: string) => {
  const lowest = useContinuedForms.getState().all.find((form) => form.store === store);
  return lowest !== undefined && lowest.routeKey !== routeKey;
};

const halfTyped = <Fields>(name?: string) =>
  useContinuedForms
    .getState()
    .all.filter((form) => form.name === name)
    .map(({ store }) => store as StoreApi<FormState<Fields>>)
    .findLast((store) => !store.getState().isSpent && remaining(store.getState().edits));

const createFormStore = <Fields>() =>
  createStore<FormState<Fields>>()(() => ({
    edits: {},
    saved: null,
    seen: null,
    sending: null,
    unanswered: null,
    lostBefore: [],
    isUnanswered: false,
    isSpent: false,
    timesSent: 0,
  }));

/** One store per record, so that a save that ends late touches only its own. */
export function createStores<Fields>() {
  const stores = new Map<string, StoreApi<FormState<Fields>>>();
  return (
    name: string,
    isNew: boolean,
    secrets: readonly (keyof Fields)[],
    isWaiting: boolean,
    continuedName?: string,
  ) => {
    const known = stores.get(name);
    // An opening above this one may have left a newer text.
    if (known && (mountedForms.get(known) || remaining(known.getState().edits))) return known;
    // A new record in another opening is another one.
    const sent = useSentForms
      .getState()
      .all.findLast((one) => one.name === name && !(isNew && mountedForms.get(one.store)))?.store as
      | StoreApi<FormState<Fields>>
      | undefined;
    // A save that waited for its turn had still to read them. It has ended without success.
    if (sent && !isWaiting) {
      sent.setState(({ edits }) => ({ edits: pick(edits, (one) => !secrets.includes(one)) }));
    }
    const store = halfTyped<Fields>(continuedName) ?? sent ?? known ?? createFormStore<Fields>();
    stores.set(name, store);
    return store;
  };
}
