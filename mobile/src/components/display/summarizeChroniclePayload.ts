import type { TaskStatus } from '@/api/tasksApi';
import { withAiInCapitals } from '@/format/chronicleLabels';
import { DOC_TYPE_RU } from '@/format/documentTypeLabels';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { labelOf, spaced } from '@/format/labelOf';

type Labels = Readonly<Record<string, string>>;

const MAX_PARTS = 4;

const HIDDEN_KEYS: readonly string[] = [
  'companyId',
  'userId',
  'authorUserId',
  'addresseeUserId',
  'entityId',
  'taskId',
  'documentId',
  'accountId',
  'counterpartyId',
  'fileKey',
];

const KEYS: Labels = {
  email: 'Почта',
  name: 'Название',
  title: 'Заголовок',
  type: 'Тип',
  status: 'Статус',
  body: 'Текст',
  addresseeRole: 'Адресат (роль)',
  amount: 'Сумма',
  currency: 'Валюта',
  provider: 'Провайдер',
  model: 'Модель',
  fileMime: 'Тип файла',
  fileSize: 'Размер файла',
  inn: 'ИНН',
  ogrn: 'ОГРН',
  kpp: 'КПП',
  reason: 'Причина',
  count: 'Количество',
  length: 'Длина',
  mode: 'Режим',
  severity: 'Критичность',
  question: 'Вопрос',
  periodStart: 'Начало периода',
  plannedIncome: 'План прихода',
  plannedProfit: 'План прибыли',
  plannedExpense: 'План расхода',
  operationDate: 'Дата операции',
  operationDateIso: 'Дата операции',
  version: 'Версия',
  phone: 'Телефон',
  source: 'Источник',
  personKind: 'Тип лида',
  person_kind: 'Тип лида',
  crmContactId: 'Лид CRM',
  stageId: 'Этап',
  stageName: 'Этап',
  fromStageId: 'Был этап',
  dealId: 'Сделка',
  dealName: 'Сделка',
  dealLinkId: 'Связь со сделкой',
  commentId: 'Комментарий',
  counterpartyName: 'Контрагент',
  projectId: 'Проект',
  projectName: 'Проект',
};

/** Pieces of machine words, of keys as well as of values. */
const WORDS: Labels = {
  ai: 'AI',
  created: 'создано',
  updated: 'обновлено',
  deleted: 'удалено',
  scheduler: 'планировщик',
  cleanup: 'очистка',
  analysis: 'анализ',
  requested: 'запрошено',
  user: 'пользователь',
  assistant: 'ассистент',
  message: 'сообщение',
  chat: 'чат',
  bulk: 'массово',
  income: 'приход',
  expense: 'расход',
  archived: 'в архиве',
  draft: 'черновик',
  info: 'инфо',
  new: 'новый',
  active: 'активный',
  inactive: 'неактивный',
  manual: 'ручной',
  evaluation: 'оценка',
  run: 'запуск',
  entity: 'сущность',
  thresholds: 'пороги',
  threestrikes: 'три предупреждения',
  legal: 'юрлицо',
  individual: 'физлицо',
  crm: 'CRM',
  contact: 'контакт',
  warning: 'предупреждение',
  critical: 'критично',
  low: 'низкий',
  medium: 'средний',
  high: 'высокий',
};

const ROLES: Labels = {
  owner: 'Владелец',
  admin: 'Администратор',
  manager: 'Менеджер',
  employee: 'Сотрудник',
  viewer: 'Только чтение',
};
const PERSON_KINDS: Labels = { legal: 'Юрлицо', individual: 'Физлицо' };
const SOURCES: Labels = { user: 'Пользователь', crm_contact: 'Карточка лида' };
const APPEAL_TYPES: Labels = {
  question: 'Вопрос',
  request: 'Просьба',
  complaint: 'Жалоба',
  idea: 'Идея',
};
const TYPES: Labels = {
  ...DOC_TYPE_RU,
  custom: 'Произвольный документ',
  income: 'Приход',
  expense: 'Расход',
  supplier: 'Поставщик',
  client: 'Клиент',
  partner: 'Партнёр',
  contract: 'Договор',
  business_plan: 'Бизнес-план',
  order: 'Заказ',
  invoice: 'Счет',
  act: 'Акт',
  cash: 'Касса',
  bank: 'Банк',
};
const TASK_STATUSES: Readonly<Record<TaskStatus, string>> = {
  new: 'Новая',
  in_progress: 'В работе',
  waiting: 'Ожидает',
  done: 'Выполнена',
  failed: 'Провалена',
};
const STATUSES: Labels = {
  ...TASK_STATUSES,
  draft: 'Черновик',
  review: 'На согласовании',
  signed: 'Подписан',
  executed: 'Исполнен',
  archived: 'В архиве',
  open: 'Открыта',
  pending: 'Ожидает',
  approved: 'Одобрено',
  rejected: 'Отклонено',
  ready: 'Готово',
  sent: 'Отправлено',
  posted: 'Проведена',
  cancelled: 'Отменено',
};
const MODES: Labels = {
  risk_summary: 'Сводка рисков',
  clause_check: 'Проверка условий',
  reminder_plan: 'План напоминаний',
  next_actions: 'Следующие действия',
};
const SEVERITIES: Labels = {
  low: 'Низкий',
  medium: 'Средний',
  high: 'Высокий',
  critical: 'Критический',
  warning: 'Предупреждение',
};
const FILE_KINDS: Labels = {
  'application/pdf': 'Документ PDF',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'Документ Word',
  'application/msword': 'Документ Word',
  'image/jpeg': 'Изображение JPEG',
  'image/png': 'Изображение PNG',
};

const anyCase =
  (labels: Labels, otherwise: (value: string) => string) =>
  (value: string): string =>
    labelOf(labels, value.toLowerCase(), otherwise(value));

/** Keys whose values have words of their own. */
const VALUES: Readonly<Record<string, (value: string) => string>> = {
  addresseeRole: (value) => labelOf(ROLES, value, value || '—'),
  personKind: anyCase(PERSON_KINDS, translateMachineValue),
  person_kind: anyCase(PERSON_KINDS, translateMachineValue),
  source: anyCase(SOURCES, translateMachineValue),
  type: (value) =>
    labelOf(
      APPEAL_TYPES,
      value,
      labelOf(TYPES, value.toLowerCase(), withAiInCapitals(spaced(value))),
    ),
  status: anyCase(STATUSES, spaced),
  mode: anyCase(MODES, spaced),
  severity: anyCase(SEVERITIES, spaced),
  fileMime: (value) => labelOf(FILE_KINDS, value, 'Файл'),
};

const IS_UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;
const IS_ISO_DATE = /^\d{4}-\d{2}-\d{2}(T\d{2}:\d{2}(:\d{2}(\.\d+)?)?(Z|[+-]\d{2}:?\d{2})?)?$/i;

const splitCamelCase = (text: string) => text.replace(/([a-z])([A-Z])/g, '$1_$2');

function humanizeMachineKey(key: string): string {
  const words = splitCamelCase(key)
    .toLowerCase()
    .split(/[_\s-]+/)
    .filter(Boolean)
    .map((word) => labelOf(WORDS, word));
  const text = words.join(' ');
  return text ? text.charAt(0).toUpperCase() + text.slice(1) : key;
}

/** Only machine words are translated: what people have written stays theirs. */
function translateMachineValue(value: string): string {
  const text = splitCamelCase(value.trim());
  if (!/^[\w\s.:/-]+$/.test(text)) return value;
  const words = text.split(/(\s+|_|-)/).map((word) => labelOf(WORDS, word.toLowerCase(), word));
  return withAiInCapitals(words.join(''));
}

/** Null for what says nothing to people. */
function formatPayloadValue(key: string, value: unknown): string | null {
  if (typeof value === 'boolean') return value ? 'да' : 'нет';
  if (typeof value === 'number') return String(value);
  if (typeof value !== 'string') return null;
  const isDateKey = /date|at$/i.test(key);
  if (isDateKey && IS_ISO_DATE.test(value)) {
    const shown = formatDateTimeRu(value, '');
    if (shown) return shown;
  }
  if (IS_UUID.test(value)) return null;
  const format = Object.hasOwn(VALUES, key) ? VALUES[key] : undefined;
  return (format ?? translateMachineValue)(value);
}

type PayloadPart = { label: string; value: string };

/** The first few things that an event says about itself. */
export function chroniclePayloadParts(payload: object | null | undefined): PayloadPart[] {
  const parts: PayloadPart[] = [];
  for (const [key, raw] of Object.entries(payload ?? {})) {
    if (parts.length === MAX_PARTS) break;
    const value = HIDDEN_KEYS.includes(key) ? null : formatPayloadValue(key, raw);
    if (value !== null) parts.push({ label: labelOf(KEYS, key, humanizeMachineKey(key)), value });
  }
  return parts;
}

/** The same parts as one line; null when there are none. */
export const summarizeChroniclePayload = (payload: object | null | undefined): string | null =>
  chroniclePayloadParts(payload)
    .map(({ label, value }) => `${label}: ${value}`)
    .join(' · ') || null;
