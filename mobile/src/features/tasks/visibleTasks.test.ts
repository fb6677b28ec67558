import type { Task } from '@/api/tasksApi';
import { formatLocalYmd } from '@/format/localDate';
import { visibleTasks } from './visibleTasks';

const day = (offset: number) => new Date(Date.now() + offset * 86_400_000).toISOString();

const task = (title: string, fields: Partial<Task> = {}): Task => ({
  id: title,
  title,
  status: 'new',
  priority: 'normal',
  updatedAt: day(-1),
  ...fields,
});

const tasks = [
  task('Смета', { priority: 'urgent', deadlineAt: day(2), updatedAt: day(-5) }),
  task('Акт', { description: 'по СМЕТЕ', status: 'done', priority: 'urgent', deadlineAt: day(-9) }),
  task('Окна', { status: 'in_progress', deadlineAt: day(-3), priority: 'high' }),
  task('Двери', { status: 'failed', updatedAt: day(-2) }),
  task('Плитка', { updatedAt: day(0) }),
];

const all = {
  search: '',
  quickStatus: '',
  sortBy: 'updatedAt',
  today: formatLocalYmd(new Date()),
} as const;

test.each([
  ['the order of the server', {}, 'Смета Акт Окна Двери Плитка'],
  ['a search in titles and descriptions', { search: ' смет ' }, 'Смета Акт'],
  ['what is open', { quickStatus: 'active' }, 'Смета Окна Плитка'],
  ['what is urgent and open', { quickStatus: 'urgent' }, 'Смета'],
  ['what is overdue', { quickStatus: 'overdue' }, 'Окна'],
  [
    'unread chats, which the server picks',
    { quickStatus: 'unread' },
    'Смета Акт Окна Двери Плитка',
  ],
  ['the most important first', { sortBy: 'priority' }, 'Акт Смета Окна Плитка Двери'],
  ['by status', { sortBy: 'status' }, 'Плитка Смета Окна Акт Двери'],
  ['by deadline, those without one last', { sortBy: 'deadlineAt' }, 'Акт Окна Смета Плитка Двери'],
] as const)('%s', (_, view, titles) => {
  const shown = visibleTasks(tasks, { ...all, ...view });
  expect(shown.map(({ title }) => title).join(' ')).toBe(titles);
});
