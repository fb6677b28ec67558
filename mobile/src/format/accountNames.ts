import { prettyType } from './moneyUtils';

/** `useAccounts` adds the owner. */
type Account = { name: string; owner?: string };

/** "Касса — ООО «Север»" */
export const accountName = (account: Account | undefined) =>
  account ? [account.name, account.owner].filter(Boolean).join(' — ') : '—';

/** The choices of a picker: "Касса (Касса) — ООО «Север»". */
export const accountOptions = (accounts: readonly (Account & { id: string; type: string })[]) =>
  accounts.map(({ id, name, type, owner }) => ({
    id,
    label: accountName({ name: `${name} (${prettyType(type)})`, owner }),
  }));
