import { useEffect, useRef, useState } from 'react';
import type { LegalEntity } from '@/api/legalEntitiesApi';
import type { MoneyAccount } from '@/api/money/accounts';
import { type Counterparty, createCounterparty } from '@/api/money/counterparties';
import type { MoneyItem } from '@/api/money/items';
import { createOperation, type OperationType } from '@/api/money/operations';
import { invalidate } from '@/data/invalidate';
import { formatMoneyInput, parseMoneyInput } from '@/format/moneyInput';
import { forgetSent, newDrafts } from '@/lib/drafts';
import { useAction } from '@/lib/useAction';
import { useToday } from '@/lib/useToday';
import { notifyInfo } from '@/toast';
import { operationKeys } from '../moneyQueries';

/** Chosen in place of a counterparty that is created together with the operation. */
export const NEW_COUNTERPARTY = '__new__';

export type NewOperation = {
  type: OperationType;
  amount: string;
  /** Empty, or no longer on the list: the first one. So is the article. */
  accountId: string;
  itemId: string;
  /** The chosen counterparty, and what is typed for a new one. */
  party: { id: string; name: string; inn: string };
  /** YYYY-MM-DD; empty for today. */
  date: string;
  comment: string;
  projectId: string;
};

const EMPTY: NewOperation = {
  type: 'expense',
  amount: '',
  accountId: '',
  itemId: '',
  party: { id: '', name: '', inn: '' },
  date: '',
  comment: '',
  projectId: '',
};

/** The first one has an example of an amount. */
function firstOperation() {
  const drafts = newDrafts(EMPTY);
  drafts.setState({ amount: formatMoneyInput('1000') });
  return drafts;
}

/** The chosen record while the list has it, else the first one: what the form shows is booked. */
export const chosenOf = <T extends { id: string }>(records: readonly T[], id: string) =>
  records.find((record) => record.id === id) ?? records[0];

/** A counterparty that the legal-entity filter took out of the list is neither shown nor sent. */
export const listedPartyId = (id: string, counterparties: readonly { id: string }[]) =>
  id === NEW_COUNTERPARTY || counterparties.some((one) => one.id === id) ? id : '';

export const COUNTERPARTIES_NOT_LOADED = 'Список контрагентов не загружен';

export const hasAmount = ({ amount }: NewOperation) => parseMoneyInput(amount) >= 0.01;

type Choices = {
  legalEntityId: string;
  legalEntities: LegalEntity[];
  accountsList: MoneyAccount[];
  counterpartiesList: Counterparty[];
  areCounterpartiesLoaded: boolean;
  itemsOf: Record<OperationType, MoneyItem[]>;
};

/** The form "Новая операция". */
export function useOperationForm({
  legalEntityId,
  legalEntities,
  accountsList,
  counterpartiesList,
  areCounterpartiesLoaded,
  itemsOf,
}: Choices) {
  const today = useToday();
  const [newOperation] = useState(firstOperation);
  const onlyLegalEntity = legalEntities.length === 1 ? legalEntities[0] : undefined;
  const ownerId = legalEntityId.trim() || onlyLegalEntity?.id;

  // An automatic choice is stored, so that it stays when a refetch puts another entry first.
  const { income, expense } = itemsOf;
  useEffect(() => {
    const keepChoices = ({ type, accountId, itemId }: NewOperation) => {
      const account = chosenOf(accountsList, accountId)?.id ?? accountId;
      const item = chosenOf(type === 'income' ? income : expense, itemId)?.id ?? itemId;
      if (account !== accountId || item !== itemId) {
        newOperation.setState({ accountId: account, itemId: item });
      }
    };
    keepChoices(newOperation.getState());
    return newOperation.subscribe(keepChoices);
  }, [newOperation, accountsList, income, expense]);

  // An operation may fail after its counterparty was created: the next attempt takes the same one.
  const created = useRef<{ key: string; id: string } | null>(null);

  async function newCounterparty({ type, party }: NewOperation, owner: string) {
    const name = party.name.trim();
    if (!name) throw new Error('Введите название нового контрагента');
    const body: Omit<Counterparty, 'id'> = {
      name,
      type: type === 'income' ? 'client' : 'supplier',
      inn: party.inn.trim() || null,
      legalEntityId: owner,
    };
    const key = JSON.stringify(body);
    if (created.current?.key === key) return created.current.id;
    const id = String((await createCounterparty(body))?.id ?? '');
    if (!id) throw new Error('Не удалось создать контрагента');
    created.current = { key, id };
    void invalidate('counterparty');
    return id;
  }

  const createOpM = useAction(async () => {
    const sent = newOperation.getState();
    // The type, the account and the article stay for the next operation.
    const { type, accountId, itemId, ...once } = sent;
    if (!ownerId) throw new Error('Выберите юрлицо');
    const partyId = listedPartyId(sent.party.id, counterpartiesList);
    if (partyId !== sent.party.id && !areCounterpartiesLoaded) {
      throw new Error(COUNTERPARTIES_NOT_LOADED);
    }
    const counterpartyId =
      partyId === NEW_COUNTERPARTY ? await newCounterparty(sent, ownerId) : partyId;
    await createOperation({
      type,
      amount: parseMoneyInput(sent.amount),
      accountId: chosenOf(accountsList, accountId)?.id ?? '',
      itemId: chosenOf(itemsOf[type], itemId)?.id ?? '',
      operationDate: `${sent.date || today}T00:00:00.000Z`,
      counterpartyId: counterpartyId || null,
      legalEntityId: ownerId,
      comment: sent.comment || null,
      projectId: sent.projectId.trim() || null,
    });
    created.current = null;
    notifyInfo('Операция создана');
    await invalidate('operation', ...operationKeys);
    // The next operation may already be typed.
    forgetSent(newOperation, once);
  });

  return { newOperation, hasLegalEntityForCreate: ownerId !== undefined, createOpM };
}
