/*
 * Names document types and statuses in Russian and builds the choices of the business and HR forms
 * from the same table of types. The lists are made once, when the module loads, and the set of HR
 * types is derived from the HR choices, so a type added to that form also counts as HR. Labels are
 * looked up by trimmed, lower-case code.
 */
import { labelOf } from './labelOf';
import { normalizeCode } from './looseValues';

/**
 * Several codes share a label, such as supply and supply_contract, so a label cannot be turned
 * back into its code.
 */
export const DOC_TYPE_RU = {
  contract: 'Договор',
  supply: 'Договор поставки',
  supply_contract: 'Договор поставки',
  service: 'Договор оказания услуг',
  service_contract: 'Договор оказания услуг',
  addendum: 'Дополнительное соглашение',
  appendix: 'Приложение к договору',
  upd: 'УПД',
  custom: 'Новый произвольный документ',
  business_plan: 'Бизнес-план',
  order: 'Заказ',
  invoice: 'Счёт',
  act: 'Акт',
  hr: 'Новый произвольный документ',
  hr_misc: 'Новый произвольный документ',
  hr_contract: 'Контракт',
  employment_contract: 'Трудовой договор',
  employment_order: 'Приказ о приёме на работу',
  job_instruction: 'Должностная инструкция',
  hire_order: 'Приказ о приёме на работу',
  dismiss_order: 'Приказ об увольнении',
  job_description: 'Описание должности',
  internal_rules: 'Правила внутреннего распорядка',
  rules: 'Правила',
  instructions: 'Инструкции',
  regulations: 'Регламенты',
  hr_orders: 'Приказы',
  income_document: 'Доходный документ',
  expense_document: 'Расходный документ',
};

export type DocumentType = keyof typeof DOC_TYPE_RU;

/**
 * The choices keep the order of the arguments, and a code without a label does not compile.
 */
const optionsOf = (...types: DocumentType[]) =>
  types.map((value) => ({ value, label: DOC_TYPE_RU[value] }));

export const BUSINESS_DOCUMENT_TYPE_OPTIONS = optionsOf(
  'contract',
  'supply',
  'service',
  'addendum',
  'appendix',
  'act',
  'invoice',
  'upd',
  'order',
  'custom',
  'business_plan',
);

/**
 * hr_misc and employment_order would repeat the labels of hr and hire_order, so a user would see
 * two equal choices if they were listed here.
 */
export const HR_DOCUMENT_TYPE_OPTIONS = optionsOf(
  'hr',
  'hr_contract',
  'employment_contract',
  'job_instruction',
  'hire_order',
  'dismiss_order',
  'job_description',
  'internal_rules',
  'rules',
  'instructions',
  'regulations',
  'hr_orders',
);

/** What counts as an HR document: the types that the HR form offers, and two older codes. */
export const HR_REGISTRY_DOC_TYPES: ReadonlySet<string> = new Set([
  ...HR_DOCUMENT_TYPE_OPTIONS.map(({ value }) => value),
  'hr_misc',
  'employment_order',
]);

export const DOCUMENT_STATUS_RU = {
  draft: 'Черновик',
  review: 'На согласовании',
  signed: 'Подписан',
  executed: 'Исполнен',
  archived: 'Архив',
};

export const docTypeLabel = (type: unknown) =>
  labelOf(DOC_TYPE_RU, normalizeCode(type), 'Документ');

/**
 * Unlike a type, an unknown status is shown as it came, in its own case; null or blanks give a
 * dash.
 */
export function getDocumentStatusLabel(status: unknown) {
  const code = normalizeCode(status);
  return code ? labelOf(DOCUMENT_STATUS_RU, code, String(status)) : '—';
}
