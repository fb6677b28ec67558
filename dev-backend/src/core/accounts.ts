import type { ModuleAccessMap, RoleInCompany } from '../../../mobile/src/access/moduleAccess';
import { type Stored, Table } from './store';

export type User = {
  email: string;
  name: string;
  phone: string | null;
  passwordHash: string;
  emailVerified: boolean;
  isSuperadmin: boolean;
  uiDisplayPreferences: Record<string, unknown> | null;
};

export type Company = {
  name: string;
  settings: Record<string, unknown>;
};

export type Member = {
  userId: string;
  companyId: string;
  roleInCompany: RoleInCompany;
  /** null: nothing is restricted. */
  moduleAccess: ModuleAccessMap | null;
};

// These belong to no company; everything else is stored in a `Collection`.
export const users = new Table<User>();
export const companies = new Table<Company>();
export const members = new Table<Member>();

export const normalEmail = (email: string) => email.trim().toLowerCase();

export const memberOf = (company: { id: string }, userId: string): Stored<Member> | null =>
  members.where('userId', userId).find((member) => member.companyId === company.id) ?? null;

export const userName = (userId: string | null | undefined): string | null =>
  users.get(userId)?.name ?? null;

/** Records that every new company starts with. Areas add theirs; see `Area.seedCompany`. */
export type CompanySeed = (company: Stored<Company>, owner: Stored<User>) => void;
const seeds: CompanySeed[] = [];
export const onCompanyCreated = (seed: CompanySeed) => seeds.push(seed);

export function createCompany(name: string, owner: Stored<User>): Stored<Company> {
  const company = companies.insert({
    name,
    settings: { usageMode: 'full', defaultLegalEntityId: null, trainingModuleEnabled: true },
  });
  members.insert({
    userId: owner.id,
    companyId: company.id,
    roleInCompany: 'owner',
    moduleAccess: null,
  });
  for (const seed of seeds) seed(company, owner);
  return company;
}
