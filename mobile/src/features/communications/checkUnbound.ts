import { ChangedMeanwhileError } from '@/data/layOver';

/** Given what is unbound by now: what a colleague has just bound must not move to another contact. */
export function checkUnbound(id: string, unbound: readonly { id: string }[]) {
  if (!unbound.some((one) => one.id === id)) {
    throw new ChangedMeanwhileError('Уже привязано к контакту.');
  }
}
