import { getCounterparty } from '@/api/money/counterparties';
import { isNotFound } from '@/lib/isNotFound';

/**
 * Before a project is saved with this client: somebody may have deleted it since it was chosen. Null
 * when it can't be read, which is not worth holding up the save.
 */
export const readClient = (counterpartyId: string) =>
  getCounterparty(counterpartyId).catch((failure: unknown) => {
    if (isNotFound(failure)) throw new Error('Этого контрагента удалили. Выберите другого');
    return null;
  });
