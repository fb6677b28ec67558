import type { CrmRegistryRow } from '@/api/crmApi';
import type { Document } from '@/api/documentsApi';
import type { Counterparty } from '@/api/money/counterparties';
import { copyDocumentAsOnWeb } from './copyDocumentAsOnWeb';
import {
  extractedFields,
  toCounterpartyBody,
  toCounterpartyFields,
} from './counterparties/counterpartyFields';
import {
  buildCounterpartyLegalAddress,
  parseCounterpartyLegalAddress,
} from './counterparties/counterpartyLegalAddress';
import { toDocumentFields, toDocumentPatch } from './documentFields';
import { finalizationOutcome, requisitesAppliedMessage } from './documentMessages';
import { isReusableCounterpartyCopyCandidate, matchRegistryScope } from './documentRegistryScope';
import { leadColumns } from './registries/leadColumns';

const document = (fields: Partial<Document>) =>
  ({ id: 'd', type: 'contract', title: 'Договор', ...fields }) as Document;

test.each<[Partial<Document>, string[]]>([
  [{ type: ' HR_MISC ', counterpartyId: 'c' }, ['hr']],
  [{ payload: { counterpartyId: 'c' } }, ['counterparty']],
  [{ counterpartyId: ' ', payload: { counterpartyId: 'c' } }, ['general']],
  [{ type: 'employee_scan' }, []],
  [{ type: 'hr', payload: { source: 'employee_scan_upload' } }, []],
])('%j is filed under %j', (fields, scopes) => {
  const all = ['general', 'counterparty', 'hr'] as const;
  expect(all.filter((scope) => matchRegistryScope(document(fields), scope))).toEqual(scopes);
});

test.each<[Partial<Document>, boolean]>([
  [{ title: 'Договор (Копия)' }, true],
  [{ payload: { reusableTemplate: true } }, true],
  [{ payload: { reusableTemplate: 'true' as never } }, false],
  [{ title: 'Договор (копия)', payload: { counterpartyId: 'c' } }, false],
  [{ title: 'Приказ (копия)', type: 'hire_order' }, false],
])('%j can be reused for a counterparty: %s', (fields, isCandidate) => {
  expect(isReusableCounterpartyCopyCandidate(document(fields))).toBe(isCandidate);
});

test.each([
  ['job_description', ' ', { title: 'Документ (копия)', payload: { content: 'x' } }],
  ['contract', 'А (копия)', { title: 'А (копия)', payload: { content: 'x', employeeUserId: 'u' } }],
])('copies a %s titled "%s"', async (type, title, expected) => {
  const stored = document({
    type,
    status: 'signed',
    taskId: 't',
    projectId: null,
    payload: { content: 'x', employeeUserId: 'u' },
  });
  const copy = await copyDocumentAsOnWeb(
    { id: 'd', title },
    async () => stored,
    async (body) => body,
  );
  expect(copy).toEqual({ type, ...expected });
});

test('a save keeps the payload, except for a link that no longer holds', () => {
  const stored = document({
    payload: { content: 'старый', plannedIncome: 5, counterpartyId: 'c', projectId: 'p' },
  });
  const patch = toDocumentPatch({ ...toDocumentFields(stored), counterpartyId: '' }, stored);
  expect(patch).toMatchObject({ counterpartyId: null, projectId: 'p', status: 'draft' });
  expect(patch.payload).toEqual({ content: 'старый', plannedIncome: 5, projectId: 'p' });
});

test.each([
  ['А', 'Б', 'А\n\nФактический адрес: Б'],
  ['А', '', 'А'],
  ['', 'Б', 'Фактический адрес: Б'],
  ['А', 'Б Фактический адрес: В', 'А\n\nФактический адрес: Б Фактический адрес: В'],
  ['фактический адрес: А', '', 'фактический адрес: А'],
])('packs and unpacks the addresses "%s" and "%s"', (jur, fact, packed) => {
  expect(buildCounterpartyLegalAddress(` ${jur} `, ` ${fact} `)).toBe(packed);
  expect(parseCounterpartyLegalAddress(packed)).toEqual({ jur, fact });
});

test('a saved counterparty keeps keys that the form lacks, and loses their old names', () => {
  const stored = {
    id: 'c',
    name: ' Юг ',
    type: 'CLIENT' as never,
    bankDetails: { rs: '407', bik: '044' },
    contactInfo: { person: 'Анна', source: 'site' },
  } satisfies Counterparty;
  expect(toCounterpartyBody({ ...toCounterpartyFields(stored), bik: ' ' }, stored)).toEqual({
    name: 'Юг',
    type: 'supplier',
    inn: null,
    legalAddress: null,
    legalEntityId: null,
    bankDetails: { settlementAccount: '407' },
    contactInfo: { contactPerson: 'Анна', source: 'site' },
  });
  const odd = { ...stored, bankDetails: ['x'] as never };
  expect(toCounterpartyBody(toCounterpartyFields(odd), odd).bankDetails).toBeNull();
});

test('a file fills only what it names', () => {
  expect(extractedFields({ requisites: { name: '', orgName: 'Юг', INN: ' 77 ' } })).toEqual({
    inn: '77',
  });
  expect(extractedFields({})).toEqual({});
});

test.each([
  [{}, ''],
  [{ partiesTailFinalized: true }, '\nРежим: без замен + финализация'],
  [
    { placeholderApplied: true, aiFallbackApplied: true, aiFallbackReason: 'мало полей' },
    '\nРежим: placeholder -> AI fallback\nAI fallback: мало полей',
  ],
])('reports the pipeline %j', (pipeline, details) => {
  expect(requisitesAppliedMessage(pipeline)).toBe(`Реквизиты применены${details}`);
});

test.each([
  [{ status: 'matched_sample' }, undefined, { text: 'Финализация выполнена' }],
  [
    { status: 'matched_sample', documentId: 'd' },
    undefined,
    { text: 'Документ по образцу создан', documentId: 'd' },
  ],
  [
    { status: 'blocked_validation', validation: { critical: ['А.', 'Б.'] } },
    undefined,
    { text: 'Экспорт/генерация заблокированы: А. Б.', isError: true },
  ],
  [
    { status: 'no_sample_match', reason: 'missing_sample_file' },
    'act',
    {
      text: 'Невозможно создать по образцу: для шаблона "act" не найден файл-образец.',
      isError: true,
    },
  ],
])('reports the finalization %j', (result, key, outcome) => {
  expect(finalizationOutcome(result, key)).toEqual(outcome);
});

test.each([
  ['2026-03-04', '04.03.2026'],
  [new Date(2026, 2, 4, 0, 30).toISOString(), '04.03.2026'],
  [new Date(2026, 2, 4, 23, 30).toISOString(), '04.03.2026'],
])('a lead of %s is from the local day %s', (createdAt, day) => {
  expect(leadColumns[0]?.cell({ createdAt } as CrmRegistryRow)).toBe(day);
});
