import type { ExtractedRequisites, RequisitesSource } from '@/api/documentsApi';
import type { Counterparty, CounterpartyType } from '@/api/money/counterparties';
import { asText, plainObject } from '@/format/looseValues';
import {
  buildCounterpartyLegalAddress,
  parseCounterpartyLegalAddress,
} from './counterpartyLegalAddress';

export const COUNTERPARTY_TYPES: readonly CounterpartyType[] = ['supplier', 'client', 'partner'];

const BANK_KEYS = [
  'kpp',
  'ogrn',
  'bankName',
  'bik',
  'settlementAccount',
  'correspondentAccount',
] as const;
const CONTACT_KEYS = [
  'phone',
  'email',
  'contactPerson',
  'passportSeries',
  'passportNumber',
  'passportIssuedBy',
  'passportIssuedAt',
] as const;

export const COUNTERPARTY_TEXT_FIELDS = [
  'name',
  'inn',
  'legalAddress',
  'factAddress',
  ...BANK_KEYS,
  ...CONTACT_KEYS,
] as const;

export type CounterpartyFields = Record<(typeof COUNTERPARTY_TEXT_FIELDS)[number], string> & {
  type: CounterpartyType;
  legalEntityId: string;
};

const textsOf = <Key extends string>(keys: readonly Key[], source: Partial<Record<Key, unknown>>) =>
  Object.fromEntries(keys.map((key) => [key, asText(source[key])])) as Record<Key, string>;

export function toCounterpartyFields(counterparty: Partial<Counterparty>): CounterpartyFields {
  const bank = plainObject(counterparty.bankDetails) ?? {};
  const contact = plainObject(counterparty.contactInfo) ?? {};
  const { jur, fact } = parseCounterpartyLegalAddress(counterparty.legalAddress);
  return {
    ...textsOf(['name', 'inn', 'legalEntityId'], counterparty),
    ...textsOf(BANK_KEYS, bank),
    ...textsOf(CONTACT_KEYS, contact),
    type: COUNTERPARTY_TYPES.find((type) => type === counterparty.type) ?? 'supplier',
    legalAddress: jur,
    factAddress: fact,
    settlementAccount: asText(bank.settlementAccount ?? bank.rs),
    correspondentAccount: asText(bank.correspondentAccount ?? bank.ks),
    contactPerson: asText(contact.contactPerson ?? contact.person),
  };
}

/** `stored` keeps its keys that the form doesn't show, except the old names of those it does. */
export function toCounterpartyBody(
  fields: CounterpartyFields,
  stored?: Counterparty,
): Omit<Counterparty, 'id'> {
  const merge = (
    before: object | null | undefined,
    keys: readonly (keyof CounterpartyFields)[],
    aliases: string[],
  ) => {
    const replaced: string[] = [...keys, ...aliases];
    const entries = [
      ...Object.entries(plainObject(before) ?? {}).filter(([key]) => !replaced.includes(key)),
      ...keys.map((key) => [key, fields[key].trim()]).filter(([, value]) => value),
    ];
    return entries.length > 0 ? Object.fromEntries(entries) : null;
  };
  return {
    name: fields.name.trim(),
    type: fields.type,
    inn: fields.inn.trim() || null,
    legalAddress: buildCounterpartyLegalAddress(fields.legalAddress, fields.factAddress) || null,
    legalEntityId: fields.legalEntityId || null,
    bankDetails: merge(stored?.bankDetails, BANK_KEYS, ['rs', 'ks']),
    contactInfo: merge(stored?.contactInfo, CONTACT_KEYS, ['person']),
  };
}

/** The fields that a file has filled; what it lacks is left out. */
export function extractedFields(response: ExtractedRequisites | null): Partial<CounterpartyFields> {
  const found = response?.requisites ?? {};
  const values = {
    name: asText(found.name ?? found.orgName ?? found.company).trim(),
    inn: asText(found.inn ?? found.INN).trim(),
    legalAddress: asText(found.legalAddress ?? found.address ?? found.juridicalAddress).trim(),
  };
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value));
}

export const toRequisitesSource = (
  { id, type, name }: Counterparty,
  legalEntityId: string | null | undefined,
): RequisitesSource => ({
  counterpartyId: id,
  counterpartyType: COUNTERPARTY_TYPES.includes(type) ? type : undefined,
  legalEntityId: legalEntityId?.trim() || undefined,
  fallbackCounterpartyName: name || undefined,
});
