import { useRef, useState } from 'react';
import type { LegalEntity } from '@/api/legalEntitiesApi';
import type { MoneyAccount } from '@/api/money/accounts';
import { type Counterparty, createCounterparty } from '@/api/money/counterparties';
import type { MoneyItem } from '@/api/money/items';
import { createOperation, type OperationType } from '@/api/money/operations';
import { formatMoneyInput, parseMoneyInput } from '@/format/moneyInput';
import { forgetSent, newDrafts } from '@/lib/drafts';
import { useAction } from '@/lib/useAction';
import { useToday } from '@/lib/useToday';
import { notifyInfo } from '@/toast';
import { refreshMoney } from '../moneyKeys';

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

export const hasAmount = ({ amount }: NewOperation) => parseMoneyInput(amount) >= 0.01;

type Surroundings = {
  legalEntityId: string;
  legalEntities: LegalEntity[];
  accountsList: MoneyAccount[];
  itemsOf: Record<OperationType, MoneyItem[]>;
};

/** The form "Новая операция". */
export function useOperationForm({
  legalEntityId,
  legalEntities,
  accountsList,
  itemsOf,
}: Surroundings) {
  const today = useToday();
  const [newOperation] = useState(firstOperation);
  const onlyLegalEntity = legalEntities.length === 1 ? legalEntities[0] : undefined;
  const ownerId = legalEntityId.trim() || onlyLegalEntity?.id;

  // An operation may fail after its counterparty was created: the next attempt takes the same one.
  const created = useRef<{ asked: string; id: string } | null>(null);

  async function newCounterparty({ type, party }: NewOperation, owner: string) {
    const name = party.name.trim();
    if (!name) throw new Error('Введите название нового контрагента');
    const asked: Omit<Counterparty, 'id'> = {
      name,
      type: type === 'income' ? 'client' : 'supplier',
      inn: party.inn.trim() || null,
      legalEntityId: owner,
    };
    const key = JSON.stringify(asked);
    if (created.current?.asked === key) return created.current.id;
    const id = String((await createCounterparty(asked))?.id ?? '');
    if (!id) throw new Error('Не удалось создать контрагента');
    created.current = { asked: key, id };
    void refreshMoney('counterparties');
    return id;
  }

  const createOpM = useAction(async () => {
    const sent = newOperation.getState();
    // The type, the account and the article stay for the next operation.
    const { type, accountId, itemId, ...once } = sent;
    if (!ownerId) throw new Error('Выберите юрлицо');
    const counterpartyId =
      sent.party.id === NEW_COUNTERPARTY ? await newCounterparty(sent, ownerId) : sent.party.id;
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
    await refreshMoney(
      'operations',
      'operationsPreview',
      'balances',
      'dashboardBalance',
      'counterparties',
    );
    // The next operation may already be typed.
    forgetSent(newOperation, once);
  });

  return { newOperation, hasLegalEntityForCreate: ownerId !== undefined, createOpM };
}
