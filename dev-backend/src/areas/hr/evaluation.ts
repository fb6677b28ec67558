import type * as api from '@/api/peopleApi';
import type { TargetFact } from '@/api/peopleMeApi';
import { ROLES_IN_COMPANY } from '../../../../mobile/src/access/moduleAccess';
import { memberOf, userName } from '../../core/accounts';
import { chronicle } from '../../core/chronicle';
import { badRequest, notFound } from '../../core/errors';
import {
  adminsOnly,
  bodyOf,
  type Ctx,
  can,
  done,
  managersOnly,
  router,
  typedNumber,
} from '../../core/http';
import { newestFirst } from '../../core/lists';
import type { Me } from '../../core/sessions';
import { isClosed, isOverdue, takesPart, tasks } from '../tasks/records';
import { instructionOf } from './instructions';
import { memberId, periodOf, sumOf, targetFacts, targets, within } from './records';
import { logsOf } from './timesheets';

/** A preset says how many points each deviation costs. */
const PRESETS = [
  { key: 'balanced', name: 'Сбалансированный', penalty: 5 },
  { key: 'strict', name: 'Строгий', penalty: 10 },
  { key: 'newcomer', name: 'Для новичков', penalty: 2 },
];
const penaltyByCompany = new Map<string, number>();

function targetsOf({ company }: Me, userId: string) {
  const role = memberOf(company, userId)?.roleInCompany;
  return targets
    .of(company)
    .all()
    .filter((one) =>
      one.userId ? one.userId === userId : [null, role].includes(one.roleInCompany),
    );
}

function summaryOf(c: Ctx, userId: string): api.EvaluationSummary {
  const { me } = c.var;
  const period = periodOf(c);
  const own = tasks
    .of(me.company)
    .all()
    .filter((task) => takesPart(task, userId, 'assignee'))
    .filter((task) => !isClosed(task) || within(period)({ at: task.updatedAt }));
  const hoursToClose = own
    .filter(isClosed)
    .map(({ createdAt, updatedAt }) => (Date.parse(updatedAt) - Date.parse(createdAt)) / 3_600_000);
  const breakdown = {
    overdueByDeadline: own.filter(isOverdue).length,
    geoNeedsVerification: logsOf(me.company, userId, period).filter(
      (log) => log.geoNeedsVerification,
    ).length,
    outdatedInstruction: Number(instructionOf(me, userId)?.status === 'outdated_acknowledgement'),
  };
  const deviations = sumOf(Object.values(breakdown));
  const failed = own.filter(({ status }) => status === 'failed').length;
  const penalty = penaltyByCompany.get(me.company.id) ?? 5;
  const facts = targetFacts.of(me.company).where('userId', userId);
  return {
    metrics: {
      efficiencyScore: Math.max(0, 100 - penalty * (deviations + failed)),
      deadlineComplianceRate:
        own.length > 0 ? Math.round(100 * (1 - breakdown.overdueByDeadline / own.length)) : null,
      createdToClosedAvgHours:
        hoursToClose.length > 0 ? Math.round(sumOf(hoursToClose) / hoursToClose.length) : null,
      errorsAndReworksCount: failed,
      regulationDeviationCount: deviations,
      regulationDeviationBreakdown: breakdown,
    },
    targets: {
      byMetric: targetsOf(me, userId).map(({ metric, plannedValue, periodStart }) => {
        const counted = facts.filter((fact) => fact.metric === metric && fact.at >= periodStart);
        const factValue = sumOf(counted.map(({ value }) => value));
        const completionRate = plannedValue ? Math.round((100 * factValue) / plannedValue) : null;
        return { metric, plannedValue, factValue, completionRate };
      }),
    },
    nextStepHint:
      breakdown.overdueByDeadline > 0 ? 'Закройте или перенесите просроченные задачи.' : null,
  };
}

export const evaluationRoutes = router();

evaluationRoutes.get('/people/me/evaluation-summary', (c) =>
  c.json<api.EvaluationSummary>(summaryOf(c, c.var.me.user.id)),
);
evaluationRoutes.get('/people/evaluation-summary/:userId', adminsOnly, (c) =>
  c.json<api.EvaluationSummary>(summaryOf(c, c.req.param('userId'))),
);

evaluationRoutes.get('/people/evaluation-presets', adminsOnly, (c) =>
  c.json<api.EvaluationPreset[]>(PRESETS.map(({ key, name }) => ({ key, name }))),
);

evaluationRoutes.post('/people/evaluation-presets/:key/apply', adminsOnly, (c) => {
  const preset = PRESETS.find(({ key }) => key === c.req.param('key'));
  if (!preset) throw notFound('Пресет не найден.');
  penaltyByCompany.set(c.var.me.company.id, preset.penalty);
  chronicle(c.var.me, 'evaluation_setting', 'updated', null, { name: preset.name });
  return done(c);
});

/** Summaries are computed whenever they are read, so a run is over before it responds. */
evaluationRoutes.post('/people/evaluation/run/:userId', adminsOnly, (c) => {
  const userId = memberId(c, c.req.param('userId'));
  chronicle(c.var.me, 'evaluation_event', 'created', null, { name: userName(userId) });
  return done(c);
});

evaluationRoutes.get('/people/employee-targets', (c) =>
  c.json<api.EmployeeTarget[]>(targetsOf(c.var.me, c.var.me.user.id)),
);

evaluationRoutes.post('/people/employee-targets', managersOnly, can('people'), async (c) => {
  const sent = await bodyOf<Parameters<typeof api.upsertEmployeeTarget>[0]>(c);
  const { plannedValue, ...identity } = { userId: null, roleInCompany: null, ...sent };
  const { userId, roleInCompany } = identity;
  if (userId) memberId(c, userId);
  if (roleInCompany && !ROLES_IN_COMPANY.includes(roleInCompany)) {
    throw badRequest(`Роль — одна из: ${ROLES_IN_COMPANY.join(', ')}.`);
  }
  typedNumber(plannedValue, 'Укажите плановое значение.');
  const table = targets.of(c.var.me.company);
  const names = Object.keys(identity) as (keyof typeof identity)[];
  const before = table.all().find((one) => names.every((name) => one[name] === identity[name]));
  if (before) table.update(before.id, { plannedValue });
  else table.insert({ ...identity, plannedValue });
  return done(c);
});

evaluationRoutes.get('/people/me/employee-target-facts', (c) => {
  const { company, user } = c.var.me;
  return c.json<TargetFact[]>(targetFacts.of(company).where('userId', user.id).sort(newestFirst));
});

evaluationRoutes.post('/people/me/employee-target-facts', async (c) => {
  const { metric, value } = await bodyOf<TargetFact>(c);
  targetFacts.of(c.var.me.company).insert({
    userId: c.var.me.user.id,
    metric,
    value: typedNumber(value, 'Укажите значение.'),
    at: new Date().toISOString(),
  });
  return done(c);
});
