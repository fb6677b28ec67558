import { create, type StateCreator, type StoreApi, type UseBoundStore } from 'zustand';
import { forgetUnanswered } from './unansweredStorage';

const resets = new Set<() => void>();
const textChecks = new Set<() => boolean>();

/**
 * A shared store whose data belongs to one user in one company: it returns to its start when the
 * session ends. Every store of that kind is made with this. `holdsText` tells whether typed text
 * would go with it, so that signing out asks first.
 */
export function createSessionStore<T extends object>(
  initializer: StateCreator<T>,
  holdsText?: (state: T) => boolean,
): UseBoundStore<StoreApi<T>> {
  const store = create<T>(initializer);
  resets.add(() => store.setState(store.getInitialState(), true));
  if (holdsText) textChecks.add(() => holdsText(store.getState()));
  return store;
}

/** Whether the end of the session would lose text that waits for its form or chat to open again. */
export const sessionHoldsText = () => [...textChecks].some((holdsText) => holdsText());

export function resetSessionStores() {
  for (const reset of resets) reset();
  void forgetUnanswered();
}
