import { formatDateTimeRu } from '@/format/formatDateTimeRu';

/** The server stores a question with a file as the file's text, this, and the question. */
export const FILE_USER_SEPARATOR = '\n\n---\nЗапрос:\n';

export function parseUserFileMessage(content: string) {
  const at = content.indexOf(FILE_USER_SEPARATOR);
  if (at < 0) return null;
  return {
    fileBody: content.slice(0, at).trimEnd(),
    query: content.slice(at + FILE_USER_SEPARATOR.length).trim(),
  };
}

/** The model sometimes drops the first digit of a year: 025 is 2025. */
function normalizeIsoLikeYear(year: string) {
  if (year.length === 4) return year;
  return year.startsWith('0') ? `2${year}` : null;
}

function toRuDateIfIsoLike(date: string) {
  const [written = '', month = '', day = ''] = date.split('-');
  const year = normalizeIsoLikeYear(written);
  const isValid =
    Number(month) >= 1 && Number(month) <= 12 && Number(day) >= 1 && Number(day) <= 31;
  return year && isValid ? `${day}.${month}.${year}` : null;
}

const DATE_RANGE = /\b(\d{3,4}-\d\d-\d\d)\s*[–—-]\s*(\d{3,4}-\d\d-\d\d)\b/g;
const DATE = /\b\d{3,4}-\d\d-\d\d\b/g;

export const normalizeAiDateText = (text: string) =>
  text
    .replace(DATE_RANGE, (written, first: string, second: string) => {
      const [from, to] = [toRuDateIfIsoLike(first), toRuDateIfIsoLike(second)];
      return from && to ? `${from}–${to}` : written;
    })
    .replace(DATE, (written) => toRuDateIfIsoLike(written) ?? written);

const LINK_TARGET = /(\]\([^)\s]*|\b(?:https?:\/\/|www\.|mailto:)[^\s\]]+)/i;

/** The same for markdown: a date that is part of a URL would break the link. */
export const normalizeMarkdownDates = (text: string) =>
  text
    .split(LINK_TARGET)
    .map((piece, index) => (index % 2 === 0 ? normalizeAiDateText(piece) : piece))
    .join('');

const asText = (value: unknown) => (typeof value === 'string' ? value : null);
const asNumber = (value: unknown) => (typeof value === 'number' ? value : null);
const toRuDateTime = (value: unknown) =>
  typeof value === 'string' && value.trim() ? formatDateTimeRu(value, value) : null;

const TASK_EVENT_LINES: [key: string, label: string, read: (value: unknown) => unknown][] = [
  ['status', 'Статус', asText],
  ['prevStatus', 'Предыдущий статус', asText],
  ['deadlineAt', 'Дедлайн', toRuDateTime],
  [
    'overdueByDeadline',
    'Просрочено по дедлайну',
    (value) => (value === true ? 'да' : value === false ? 'нет' : null),
  ],
  ['reworkCount', 'Количество доработок', asNumber],
  ['reason', 'Причина', (value) => asText(value)?.trim() || null],
  ['instructionAcknowledgedAt', 'Инструкция подтверждена', toRuDateTime],
  ['instructionCurrentVersion', 'Текущая версия инструкции', asNumber],
  ['instructionAcknowledgedVersion', 'Подтвержденная версия инструкции', asNumber],
];

const TASK_EVENT_MARKS = ['status', 'prevStatus', 'deadlineAt', 'overdueByDeadline', 'reason'];

export function formatTaskEventJson(text: string) {
  let event: Record<string, unknown> | null;
  try {
    event = JSON.parse(text);
  } catch {
    return null;
  }
  if (!event || typeof event !== 'object' || !TASK_EVENT_MARKS.some((key) => key in event)) {
    return null;
  }
  const lines = TASK_EVENT_LINES.flatMap(([key, label, read]) => {
    const value = read(event[key]);
    return value === null ? [] : `- ${label}: ${value}`;
  });
  return ['Обновление по задаче:', ...lines].join('\n');
}

export function formatSystemMessageContent(text: string) {
  const at = text.indexOf('{');
  const event = at < 0 ? null : formatTaskEventJson(text.slice(at).trim());
  if (!event) return text;
  const leadIn = text.slice(0, at).trimEnd();
  return leadIn ? `${leadIn}\n\n${event}` : event;
}
