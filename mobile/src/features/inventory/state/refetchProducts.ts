import { invalidate } from '@/data/invalidate';

/**
 * For a refused change of the stock: a colleague may have deleted one of its products. Without that
 * product the next attempt works.
 */
export function refetchProducts(refusal: unknown): never {
  void invalidate('product');
  throw refusal;
}
