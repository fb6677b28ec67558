import { invalidate } from '@/data/invalidate';

/**
 * For a refused change of the stock: a colleague may have deleted what it names. Once that is in sight,
 * the next attempt works.
 */
export function refetchChoices(refusal: unknown): never {
  void invalidate('product', 'warehouse', 'counterparty');
  throw refusal;
}
