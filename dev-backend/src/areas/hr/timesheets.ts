import type * as api from '@/api/peopleApi';
import { userName } from '../../core/accounts';
import { chronicle } from '../../core/chronicle';
import { badRequest } from '../../core/errors';
import { bodyOf, type Ctx, can, done, managersOnly, router, typedNumber } from '../../core/http';
import { DAY_MS } from '../../core/time';
import { adjustments, type Period, periodOf, rounded, sumOf, timeLogs, within } from './records';

type Company = { id: string };

const utcDay = (at: number) => new Date(at).toISOString().slice(0, 10);
const isWorkday = (date: string) => new Date(date).getUTCDay() % 6 !== 0;

export const logsOf = (company: Company, userId: string, period: Period) =>
  timeLogs
    .of(company)
    .where('userId', userId)
    .filter(within(period))
    .sort((a, b) => a.at.localeCompare(b.at));

/** Each check-out closes the first check-in that is still open. */
function pairedHours(logs: api.TimeLog[]) {
  let since: number | null = null;
  let worked = 0;
  for (const { eventType, at } of logs) {
    if (eventType === 'check_in') since ??= Date.parse(at);
    else if (since !== null) {
      worked += Date.parse(at) - since;
      since = null;
    }
  }
  return rounded(worked / 3_600_000);
}

/** Without bounds the period is this month so far. */
function summaryOf(company: Company, userId: string, requested: Period): api.TimesheetSummary {
  const today = utcDay(Date.now());
  const from = Number.isFinite(requested.from)
    ? requested.from
    : Date.parse(`${today.slice(0, 7)}-01`);
  const to = Math.min(
    Number.isFinite(requested.to) ? requested.to : Date.now() + 1000,
    from + 800 * DAY_MS,
  );
  const logs = logsOf(company, userId, { from, to });
  const corrections = adjustments.of(company).where('userId', userId);

  const days: api.TimesheetDay[] = [];
  for (let at = Date.parse(utcDay(from)); at <= to; at += DAY_MS) {
    const date = utcDay(at);
    const marks = logs.filter((log) => log.at.startsWith(date));
    const correction = corrections.find((one) => one.date === date);
    const calculatedHours = pairedHours(marks);
    days.push({
      date,
      status: marks.length > 0 ? 'present' : isWorkday(date) ? 'absent' : 'weekend',
      calculatedHours,
      approxWorkedHours: calculatedHours,
      finalHours: correction?.manualHours ?? calculatedHours,
      isManual: correction !== undefined,
      manualHours: correction?.manualHours ?? null,
      adjustmentComment: correction?.comment ?? null,
    });
  }
  const missing = days.filter(
    (day) => day.status === 'absent' && !day.isManual && day.date < today,
  );
  return {
    days,
    totals: {
      workingDays: days.filter(({ date }) => isWorkday(date)).length,
      daysWithLogs: days.filter(({ status }) => status === 'present').length,
      missingWorkingDays: missing.length,
      approxWorkedHours: sumOf(days.map(({ finalHours }) => finalHours)),
      geoNeedsVerificationCount: logs.filter((log) => log.geoNeedsVerification).length,
    },
    nextStepHint:
      missing.length > 0 ? 'Есть рабочие дни без отметок: сверьте их с руководителем.' : null,
  };
}

export const timesheetRoutes = router();

const logsResponse = (c: Ctx, userId: string) =>
  c.json<api.TimeLog[]>(logsOf(c.var.me.company, userId, periodOf(c)));
const summaryResponse = (c: Ctx, userId: string) =>
  c.json<api.TimesheetSummary>(summaryOf(c.var.me.company, userId, periodOf(c)));

timesheetRoutes.get('/people/me/time-logs', (c) => logsResponse(c, c.var.me.user.id));
timesheetRoutes.get('/people/me/timesheet-summary', (c) => summaryResponse(c, c.var.me.user.id));
timesheetRoutes.get('/people/time-logs/:userId', managersOnly, can('people'), (c) =>
  logsResponse(c, c.req.param('userId')),
);
timesheetRoutes.get('/people/timesheet-summary/:userId', managersOnly, can('people'), (c) =>
  summaryResponse(c, c.req.param('userId')),
);

timesheetRoutes.post('/people/me/time-logs', async (c) => {
  const { me } = c.var;
  const { eventType, geoLat = null, geoLon = null, source = null } = await bodyOf<api.TimeLog>(c);
  const { id } = timeLogs.of(me.company).insert({
    userId: me.user.id,
    eventType,
    at: new Date().toISOString(),
    geoLat,
    geoLon,
    geoNeedsVerification: geoLat === null || geoLon === null,
    source,
  });
  chronicle(me, 'time_log', 'created', id, { name: me.user.name });
  return done(c);
});

timesheetRoutes.patch(
  '/people/timesheet-adjustments/:userId/:date',
  managersOnly,
  can('people'),
  async (c) => {
    const { me } = c.var;
    const { userId, date } = c.req.param();
    const { manualHours, comment } = await bodyOf<api.TimesheetAdjustment>(c);
    const refusal = 'Укажите часы от 0 до 24.';
    const hours = manualHours === null ? 0 : typedNumber(manualHours, refusal);
    if (hours < 0 || hours > 24) throw badRequest(refusal);
    const table = adjustments.of(me.company);
    const before = table.where('userId', userId).find((one) => one.date === date);
    if (before) table.remove(before.id);
    if (manualHours !== null) table.insert({ userId, date, manualHours, comment });
    chronicle(me, 'time_log', 'updated', null, { name: userName(userId) });
    return done(c);
  },
);
