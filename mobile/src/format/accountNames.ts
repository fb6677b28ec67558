import { prettyType } from './moneyUtils';

/** `useAccounts` adds the owner. */
type Account = { id: string; name: string; type: string; owner?: string };

const ownerOf = ({ owner }: Account) => (owner ? ` — ${owner}` : '');

/** "Касса — ООО «Север»" */
export const accountName = (account: Account | undefined) =>
  account ? account.name + ownerOf(account) : '—';

/** The choices of a picker: "Касса (Касса) — ООО «Север»". */
export const accountOptions = (accounts: readonly Account[]) =>
  accounts.map((account) => ({
    id: account.id,
    label: `${account.name} (${prettyType(account.type)})${ownerOf(account)}`,
  }));
