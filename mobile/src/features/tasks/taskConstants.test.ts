import { formatLocalYmd } from '@/format/localDate';
import { formatDateTimeRu } from '@/format/peopleUtils';
import {
  formatEmployeeOptionLabel,
  formatEvalEventTypeTitle,
  formatTaskEvaluationPayloadLines,
  getTaskPriorityLabel,
  getTaskStatusBadgePalette,
  getTaskStatusLabel,
  isTaskBasisDocument,
  isTaskOverdue,
  truncatePreview,
} from './taskConstants';

describe('a task is overdue', () => {
  const due = new Date(2026, 4, 11, 0, 30).toISOString();
  test.each([
    ['late on the day of its deadline', [2026, 4, 11, 23, 59, 59], due, 'new', false],
    ['from the next midnight on', [2026, 4, 12, 0, 0, 0], due, 'waiting', true],
    ['never once it is done', [2027, 4, 12, 0, 0, 0], due, 'done', false],
    ['never once it has failed', [2027, 4, 12, 0, 0, 0], due, 'failed', false],
    ['never without a deadline', [2027, 4, 12, 0, 0, 0], null, 'new', false],
    ['never with one that is no time', [2027, 4, 12, 0, 0, 0], 'скоро', 'new', false],
  ] as const)('%s', (_, [year, month, day, ...time], deadlineAt, status, overdue) => {
    const today = formatLocalYmd(new Date(year, month, day, ...time));
    expect(isTaskOverdue({ deadlineAt, status }, today)).toBe(overdue);
  });
});

test('codes without a label are shown as they came', () => {
  expect([undefined, '', 'DONE', 'toString', 'waiting'].map(getTaskStatusLabel)).toEqual([
    'Без статуса',
    'Без статуса',
    'DONE',
    'toString',
    'Непрочитанные',
  ]);
  expect([undefined, 'urgent', 'asap'].map(getTaskPriorityLabel)).toEqual(['—', 'Срочный', 'asap']);
  expect(getTaskStatusBadgePalette(' DONE ').bg).toBe('#16a34a');
  expect(getTaskStatusBadgePalette('constructor').bg).toBe('#64748b');
});

test.each([
  ['  раз \n\n два ', 'раз два'],
  ['ровно десять'.slice(0, 10), 'ровно деся'],
  ['ровно дес ять', 'ровно дес…'],
  ['одиннадцать', 'одиннадцат…'],
  [' \n ', ''],
])('%j is previewed as %j', (text, preview) => expect(truncatePreview(text, 10)).toBe(preview));

test.each([
  [{ user: { name: ' Анна ' }, position: ' Прораб ' }, 'Анна - Прораб'],
  [{ userName: 'Анна', position: null }, 'Анна'],
  [{ position: 'Прораб' }, 'Сотрудник - Прораб'],
  [{}, 'Сотрудник'],
])('%j is offered as %j', (profile, label) =>
  expect(formatEmployeeOptionLabel({ userId: 'u', ...profile })).toBe(label),
);

test('only documents of the personnel department can be a basis', () => {
  const fits = (type: string) => isTaskBasisDocument({ type });
  expect(['HR_ORDERS', ' hr', 'contract'].map(fits)).toEqual([true, false, false]);
});

test('events of the evaluation', () => {
  expect(['task_done', 'task_in_progress', 'bonus', ''].map(formatEvalEventTypeTitle)).toEqual([
    'Задача выполнена',
    'Событие задачи: В работе',
    'bonus',
    '',
  ]);
  const lines = formatTaskEvaluationPayloadLines;
  expect(
    lines({ status: 'failed', prevStatus: 'in_progress', reworkCount: 0, overdueByDeadline: true }),
  ).toEqual([
    'Итоговый статус: Провалено',
    'Было: В работе',
    'По дедлайну: на момент закрытия была просрочка',
  ]);
  expect(
    lines({
      reason: '  Нет подписи ',
      instructionCompliance: {
        instructionAcknowledgementStatus: 'not_acknowledged',
        instructionCurrentVersion: 3,
        instructionAcknowledgedVersion: 2,
      },
    }),
  ).toEqual([
    'Комментарий: Нет подписи',
    'Инструкция: Не подтверждена (актуальная v3, подтверждена v2)',
  ]);
  const at = '2026-05-10T09:00:00Z';
  expect(lines({ instructionCompliance: { instructionAcknowledgedAt: at } })).toEqual([
    `Инструкция: , подтверждение: ${formatDateTimeRu(at)}`,
  ]);
  const unexpected = [undefined, null, 'text', { instructionCompliance: [], reason: ' ' }, {}];
  for (const payload of unexpected) expect(lines(payload as never)).toEqual([]);
});
