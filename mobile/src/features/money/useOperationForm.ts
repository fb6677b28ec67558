import { type SetStateAction, useRef, useState } from 'react';
import type { LegalEntity } from '../../api/legalEntitiesApi';
import type { MoneyAccount } from '../../api/money/accounts';
import { type Counterparty, createCounterparty } from '../../api/money/counterparties';
import type { MoneyItem } from '../../api/money/items';
import { createOperation, type OperationType } from '../../api/money/operations';
import { formatMoneyInput, parseMoneyInput } from '../../format/moneyInput';
import { toIsoLocal } from '../../format/moneyUtils';
import { refreshMoney } from './moneyKeys';
import { useMoneyMutation } from './useMoneyMutation';

/** Chosen in place of a counterparty that is created together with the operation. */
export const NEW_COUNTERPARTY = '__new__';

type Surroundings = {
  legalEntityId: string;
  legalEntities: LegalEntity[];
  accountsList: MoneyAccount[];
  incomeItemsRaw: MoneyItem[];
  expenseItemsRaw: MoneyItem[];
};

/** The chosen counterparty, and what is typed for a new one. */
type Party = { id: string; name: string; inn: string };
const NO_PARTY: Party = { id: '', name: '', inn: '' };

const today = () => toIsoLocal(new Date());

/** The chosen record while the list has it, else the first one. */
const idIn = (records: readonly { id: string }[], chosen: string) =>
  records.some(({ id }) => id === chosen) ? chosen : (records[0]?.id ?? '');

/** The form "Новая операция". */
export function useOperationForm({
  legalEntityId,
  legalEntities,
  accountsList,
  incomeItemsRaw,
  expenseItemsRaw,
}: Surroundings) {
  const [opType, chooseType] = useState<OperationType>('expense');
  const [opAmount, setOpAmount] = useState(() => formatMoneyInput('1000'));
  const [chosenAccountId, setOpAccountId] = useState('');
  const [chosenItemId, setOpItemId] = useState('');
  const [party, setParty] = useState(NO_PARTY);
  const [opDate, setOpDate] = useState(today);
  const [opComment, setOpComment] = useState('');
  const [opProjectId, setOpProjectId] = useState('');

  const itemsOf = { income: incomeItemsRaw, expense: expenseItemsRaw };
  const itemOptions = itemsOf[opType];
  const opAccountId = idIn(accountsList, chosenAccountId);
  const opItemId = idIn(itemOptions, chosenItemId);
  const parsedOpAmount = parseMoneyInput(opAmount);
  const onlyLegalEntity = legalEntities.length === 1 ? legalEntities[0] : undefined;
  const owner = legalEntityId.trim() || onlyLegalEntity?.id;

  const setOpType = (next: SetStateAction<OperationType>) => {
    const type = typeof next === 'function' ? next(opType) : next;
    chooseType(type);
    // The way back starts with the first article too.
    if (!itemsOf[type].some(({ id }) => id === opItemId)) setOpItemId('');
  };

  const setInParty = (key: keyof Party) => (next: SetStateAction<string>) =>
    setParty((now) => ({ ...now, [key]: typeof next === 'function' ? next(now[key]) : next }));

  // An operation may fail after its counterparty was created: the next attempt takes the same one.
  const created = useRef<{ asked: string; counterparty: Counterparty } | null>(null);

  async function newCounterparty(legalEntity: string) {
    const name = party.name.trim();
    if (!name) throw new Error('Введите название нового контрагента');
    const asked: Omit<Counterparty, 'id'> = {
      name,
      type: opType === 'income' ? 'client' : 'supplier',
      inn: party.inn.trim() || null,
      legalEntityId: legalEntity,
    };
    const key = JSON.stringify(asked);
    if (created.current?.asked === key) return created.current.counterparty;
    const counterparty = await createCounterparty(asked);
    if (!counterparty?.id) throw new Error('Не удалось создать контрагента');
    created.current = { asked: key, counterparty };
    void refreshMoney('counterparties');
    return counterparty;
  }

  const createOpM = useMoneyMutation({
    send: async () => {
      if (!owner) throw new Error('Выберите юрлицо');
      const counterparty = party.id === NEW_COUNTERPARTY ? await newCounterparty(owner) : null;
      const operation = await createOperation({
        type: opType,
        amount: parsedOpAmount,
        accountId: opAccountId,
        itemId: opItemId,
        operationDate: `${opDate}T00:00:00.000Z`,
        counterpartyId: counterparty ? String(counterparty.id) : party.id || null,
        legalEntityId: owner,
        comment: opComment || null,
        projectId: opProjectId.trim() || null,
      });
      created.current = null;
      return { operation, counterparty, sent: { opAmount, opDate, opProjectId, opComment, party } };
    },
    done: 'Операция создана',
    refresh: ['operations', 'operationsPreview', 'balances', 'dashboardBalance', 'counterparties'],
    // The next operation may already be typed: only what is still as it was sent goes.
    onShown: ({ sent }) => {
      setOpAmount((now) => (now === sent.opAmount ? '' : now));
      setOpDate((now) => (now === sent.opDate ? today() : now));
      setOpProjectId((now) => (now === sent.opProjectId ? '' : now));
      setOpComment((now) => (now === sent.opComment ? '' : now));
      setParty((now) => (now === sent.party ? NO_PARTY : now));
    },
  });

  return {
    opType,
    setOpType,
    opAmount,
    setOpAmount,
    parsedOpAmount,
    canCreateOp: parsedOpAmount >= 0.01,
    opAccountId,
    setOpAccountId,
    opItemId,
    setOpItemId,
    itemOptions,
    opCounterpartyId: party.id,
    setOpCounterpartyId: setInParty('id'),
    newOpCounterpartyName: party.name,
    setNewOpCounterpartyName: setInParty('name'),
    newOpCounterpartyInn: party.inn,
    setNewOpCounterpartyInn: setInParty('inn'),
    opDate,
    setOpDate,
    opComment,
    setOpComment,
    opProjectId,
    setOpProjectId,
    hasLegalEntityForCreate: owner !== undefined,
    createOpM,
  };
}
