import type { ExtractedRequisites } from '@/api/documentsApi';
import type { LegalEntity } from '@/api/legalEntitiesApi';
import { asText } from '@/format/looseValues';

export type LegalEntityFields = ReturnType<typeof toLegalEntityFields>;

/** Without an entity, the empty fields of a new one. */
export function toLegalEntityFields(entity: LegalEntity | null) {
  const address = entity?.legalAddress ?? {};
  const bank = entity?.bankDetails ?? {};
  return {
    name: asText(entity?.name),
    inn: asText(entity?.inn),
    ogrn: asText(entity?.ogrn),
    kpp: asText(address.kpp),
    legalAddress: asText(address.legalAddress),
    factAddress: asText(address.factAddress),
    authorizedPerson: asText(
      address.authorizedPerson ?? address.directorName ?? address.signerName ?? address.ceoName,
    ).trim(),
    authorityBasis: asText(
      address.authorityBasis ?? address.basisDocument ?? address.signerBasis,
    ).trim(),
    bankName: asText(bank.bankName),
    bik: asText(bank.bik),
    settlementAccount: asText(bank.settlementAccount ?? bank.rs),
    correspondentAccount: asText(bank.correspondentAccount ?? bank.ks),
  };
}

/** The named fields that hold something, trimmed; null when none does. */
function filled<Name extends keyof LegalEntityFields>(fields: LegalEntityFields, names: Name[]) {
  const entries = names.map((name) => [name, fields[name].trim()]).filter(([, value]) => value);
  return entries.length > 0 ? (Object.fromEntries(entries) as Partial<Record<Name, string>>) : null;
}

export const buildLegalAddressPayload = (fields: LegalEntityFields) =>
  filled(fields, ['kpp', 'legalAddress', 'factAddress', 'authorizedPerson', 'authorityBasis']);

export const buildBankDetailsPayload = (fields: LegalEntityFields) =>
  filled(fields, ['bankName', 'bik', 'settlementAccount', 'correspondentAccount']);

/** An empty ИНН or ОГРН is left out, so the server keeps the stored one. */
export const toLegalEntityBody = (fields: LegalEntityFields): Omit<LegalEntity, 'id'> => ({
  name: fields.name,
  ...(fields.inn && { inn: fields.inn }),
  ...(fields.ogrn && { ogrn: fields.ogrn }),
  legalAddress: buildLegalAddressPayload(fields),
  bankDetails: buildBankDetailsPayload(fields),
});

const REQUISITE_OF_FIELD = {
  name: 'name',
  inn: 'inn',
  kpp: 'kpp',
  ogrn: 'ogrn',
  legalAddress: 'legalAddress',
  bankName: 'bankName',
  bik: 'bik',
  settlementAccount: 'bankAccount',
  correspondentAccount: 'correspondentAccount',
} as const;

/** The fields for which the file gave a text. */
export function recognisedFields(response: ExtractedRequisites | null) {
  return Object.entries(REQUISITE_OF_FIELD).flatMap(([name, key]) => {
    const value = response?.requisites?.[key];
    if (typeof value !== 'string' || !value.trim()) return [];
    return [[name as keyof LegalEntityFields, value.trim()] as const];
  });
}
