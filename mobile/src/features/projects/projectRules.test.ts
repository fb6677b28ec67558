import type { Project } from '@/api/projectsApi';
import { paidIncome, remainingAmount, totalsOf } from './projectFigures';
import { projectRegistryStatusColor, projectRegistryStatusLabelRu } from './projectRegistryStatus';
import { filterProjects, NO_FILTERS, type ProjectFilters } from './registry/filterProjects';

test.each([
  [undefined, 'Активный', '#3b82f6'],
  ['  ', 'Активный', '#3b82f6'],
  [' On_Hold ', 'На паузе', '#f59e0b'],
  ['constructor', 'Активный', '#64748b'],
])('the status %p reads %s', (status, label, color) => {
  expect(projectRegistryStatusLabelRu(status)).toBe(label);
  expect(projectRegistryStatusColor(status)).toBe(color);
});

const local = (day: number, hour: number, minute: number) =>
  new Date(2026, 4, day, hour, minute).toISOString();

const PROJECTS: Project[] = [
  { id: 'early', name: '', createdAt: local(10, 0, 0), totalAmount: '1500.50', paidAmount: '500' },
  { id: 'late', name: '', createdAt: local(10, 23, 59), totalAmount: 0, legalEntityId: 'e' },
  {
    id: 'next',
    name: '',
    createdAt: local(11, 0, 0),
    deadlineAt: local(20, 18, 0),
    registryStatus: 'on_hold',
  },
];

test.each<[Partial<ProjectFilters>, string[]]>([
  [{ periodFrom: '2026-05-10', periodTo: '2026-05-10' }, ['early', 'late']],
  [{ deadlineTo: '2026-05-20' }, ['next']],
  [{ budgetMin: '1 500,50' }, ['early']],
  [{ budgetMax: '100' }, ['late']],
  [{ budgetMin: 'много' }, []],
  [{ budgetMin: ' ' }, ['early', 'late', 'next']],
  [{ statuses: ['active'], legalEntityId: 'e' }, ['late']],
])('the filter %j keeps %j', (filters, ids) => {
  expect(filterProjects(PROJECTS, { ...NO_FILTERS, ...filters }).map(({ id }) => id)).toEqual(ids);
});

test('absent amounts add nothing to the totals', () => {
  expect(totalsOf(PROJECTS)).toEqual({ total: 1500.5, paid: 500, remaining: 0 });
});

test('only readable income counts as paid, and the remainder is never negative', () => {
  const paid = paidIncome([
    { type: 'income', amount: '1500.50' },
    { type: 'income', amount: 'нет' },
    { type: 'expense', amount: 500 },
  ]);
  expect(paid).toBe(1500.5);
  expect([2000, 1000, 0, null].map((total) => remainingAmount(total, paid))).toEqual([
    499.5,
    0,
    null,
    null,
  ]);
});
