import { useState } from 'react';
import type { LegalEntity } from '../../api/legalEntitiesApi';
import {
  createAccount,
  deleteAccount,
  type MoneyAccount,
  type MoneyAccountType,
  updateAccount,
} from '../../api/money/accounts';
import { useMoneyMutation } from './useMoneyMutation';

const NEW_NAME = 'Касса';
const SHOWS_ACCOUNTS = ['accounts', 'balances', 'dashboardBalance'] as const;

/** Accounts and cash desks: the new one, the one being edited, and those that go. */
export function useAccountForms(legalEntities: LegalEntity[]) {
  const [accountsModalOpen, setAccountsModalOpen] = useState(false);
  const [accName, setAccName] = useState(NEW_NAME);
  const [accType, setAccType] = useState<MoneyAccountType>('cash');
  const [newAccountLegalEntityId, setNewAccountLegalEntityId] = useState('');
  const [editAccId, setEditAccId] = useState<string | null>(null);
  const [editAccName, setEditAccName] = useState('');
  const [editAccCurrency, setEditAccCurrency] = useState('');
  const [editAccIsDefault, setEditAccIsDefault] = useState(false);

  const chosenId = newAccountLegalEntityId.trim();
  const owner = chosenId
    ? legalEntities.find(({ id }) => id === chosenId)
    : legalEntities.length === 1
      ? legalEntities[0]
      : undefined;

  const createAccountM = useMoneyMutation({
    send: async () => {
      if (!owner) throw new Error('Выберите юрлицо, к которому относится счёт или касса');
      return createAccount({
        name: accName,
        type: accType,
        isDefault: false,
        legalEntityId: owner.id,
      });
    },
    done: 'Счёт создан',
    onDone: () => {
      setAccName(NEW_NAME);
      setAccType('cash');
      setNewAccountLegalEntityId('');
    },
    refresh: SHOWS_ACCOUNTS,
  });

  const editAccountM = useMoneyMutation({
    send: async () => {
      if (!editAccId) throw new Error('Выберите счёт, который нужно изменить');
      await updateAccount(editAccId, {
        name: editAccName || undefined,
        currency: editAccCurrency || undefined,
        isDefault: editAccIsDefault,
      });
      return editAccId;
    },
    done: 'Счёт сохранён',
    onDone: (saved) => setEditAccId((open) => (open === saved ? null : open)),
    refresh: SHOWS_ACCOUNTS,
  });

  const deleteAccountM = useMoneyMutation({
    send: (id: string) => deleteAccount(id),
    done: 'Счёт удалён',
    onDone: (_, deleted) => setEditAccId((open) => (open === deleted ? null : open)),
    refresh: SHOWS_ACCOUNTS,
  });

  return {
    accountsModalOpen,
    setAccountsModalOpen,
    accName,
    setAccName,
    accType,
    setAccType,
    newAccountLegalEntityId,
    setNewAccountLegalEntityId,
    newAccountEntities: legalEntities,
    newAccountLeLabel: owner?.name ?? '',
    canSubmitNewAccount: accName.trim() !== '' && owner !== undefined,
    createAccountM,
    editAccId,
    setEditAccId,
    editAccName,
    setEditAccName,
    editAccCurrency,
    setEditAccCurrency,
    editAccIsDefault,
    setEditAccIsDefault,
    editAccountM,
    startEditAccount: (account: MoneyAccount) => {
      setEditAccId(account.id);
      setEditAccName(account.name ?? '');
      setEditAccCurrency(account.currency ?? '');
      setEditAccIsDefault(Boolean(account.isDefault));
    },
    deleteAccountM,
  };
}
