import type { RoleInCompany } from '@/access/moduleAccess';
import type { PeriodType } from '@/api/moneyApi';
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type TargetMetric =
  'revenue' | 'sales_calls' | 'closed_tasks' | 'response_time' | 'quality_score';

/** For one employee, for a role, or with neither for the whole company. */
export type EmployeeTarget = {
  id: string;
  metric: TargetMetric;
  periodType: PeriodType;
  periodStart: string;
  plannedValue: number | null;
  userId?: string | null;
  roleInCompany?: RoleInCompany | null;
};

export type EvaluationSummary = {
  metrics?: {
    efficiencyScore?: number | null;
    deadlineComplianceRate?: number | null;
    createdToClosedAvgHours?: number | null;
    errorsAndReworksCount?: number | null;
    regulationDeviationCount?: number | null;
    regulationDeviationBreakdown?: {
      overdueByDeadline?: number | null;
      outdatedInstruction?: number | null;
      geoNeedsVerification?: number | null;
    } | null;
  } | null;
  targets?: {
    byMetric?:
      | {
          metric: TargetMetric;
          plannedValue?: number | null;
          factValue?: number | null;
          completionRate?: number | null;
        }[]
      | null;
  } | null;
  nextStepHint?: string | null;
};

/** Older presets are known by their `id`. */
export type EvaluationPreset = { key?: string | null; id?: string | null; name: string };

export type InstructionStatus =
  | 'missing_profile'
  | 'missing_instruction'
  | 'instruction_not_found'
  | 'not_acknowledged'
  | 'outdated_acknowledgement'
  | 'acknowledged_current';

export type InstructionCompliance = {
  instruction?: {
    status?: InstructionStatus | null;
    nextStepHint?: string | null;
    document?: { id: string; title?: string | null; version?: number | string | null } | null;
  } | null;
};

export const upsertEmployeeTarget = (target: Omit<EmployeeTarget, 'id'>) =>
  apiRequest('/people/employee-targets', 'POST', target);

export const listEmployeeTargets = (metric?: TargetMetric) =>
  apiRequest<EmployeeTarget[]>(
    withQuery('/people/employee-targets', query({ metric }, 'metric')),
    'GET',
  );

export const getEvaluationSummaryForUser = (userId: string, from?: string, to?: string) =>
  apiRequest<EvaluationSummary>(
    withQuery(path`/people/evaluation-summary/${userId}`, query({ from, to }, 'from', 'to')),
    'GET',
  );

export const listEvaluationPresets = () =>
  apiRequest<EvaluationPreset[]>('/people/evaluation-presets', 'GET');

export const applyEvaluationPreset = (presetKey: string) =>
  apiRequest(path`/people/evaluation-presets/${presetKey}/apply`, 'POST');

export const runEvaluationForUser = (userId: string) =>
  apiRequest(path`/people/evaluation/run/${userId}`, 'POST');

export const getInstructionComplianceForUser = (userId: string) =>
  apiRequest<InstructionCompliance>(path`/people/instruction-compliance/${userId}`, 'GET');
