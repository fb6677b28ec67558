import type { Project } from '@/api/projectsApi';
import { formatLocalYmd } from '@/format/localDate';
import { parseMoneyInput } from '@/format/moneyInput';
import { projectRegistryStatusKey } from '../projectRegistryStatus';

export const NO_FILTERS = {
  statuses: [] as string[],
  legalEntityId: '',
  periodFrom: '',
  periodTo: '',
  deadlineFrom: '',
  deadlineTo: '',
  budgetMin: '',
  budgetMax: '',
};

export type ProjectFilters = typeof NO_FILTERS;

/** The bounds are whole days of the device's calendar, both included. */
function isWithinDays(instant: string | null | undefined, from: string, to: string) {
  if (!from && !to) return true;
  const time = Date.parse(instant ?? '');
  if (Number.isNaN(time)) return false;
  const day = formatLocalYmd(new Date(time));
  return (!from || day >= from) && (!to || day <= to);
}

/** An absent amount and an unreadable bound are both NaN, which fails every comparison. */
function isWithinBudget(total: Project['totalAmount'], min: string, max: string) {
  const amount = parseMoneyInput(total);
  return (
    (!min.trim() || amount >= parseMoneyInput(min)) &&
    (!max.trim() || amount <= parseMoneyInput(max))
  );
}

export const filterProjects = (projects: readonly Project[], filters: ProjectFilters) =>
  projects.filter(
    (project) =>
      (filters.statuses.length === 0 ||
        filters.statuses.includes(projectRegistryStatusKey(project.registryStatus))) &&
      (!filters.legalEntityId || filters.legalEntityId === project.legalEntityId) &&
      isWithinDays(project.createdAt, filters.periodFrom, filters.periodTo) &&
      isWithinDays(project.deadlineAt, filters.deadlineFrom, filters.deadlineTo) &&
      isWithinBudget(project.totalAmount, filters.budgetMin, filters.budgetMax),
  );
