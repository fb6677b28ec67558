import type * as api from '@/api/peopleApi';
import { memberOf } from '../../core/accounts';
import { notFound } from '../../core/errors';
import type { Ctx } from '../../core/http';
import { Collection } from '../../core/store';

type Fields<Record> = Omit<Required<Record>, 'id' | 'createdAt'>;
type OfUser = { userId: string };

export const timeLogs = new Collection<Fields<api.TimeLog> & OfUser>();
export const adjustments = new Collection<api.TimesheetAdjustment & OfUser & { date: string }>();
export const staffingUnits = new Collection<Fields<api.StaffingUnit>>();
export const orgEdges = new Collection<Fields<api.OrgEdge>>();
export const payrollEntries = new Collection<Fields<api.PayrollEntry> & OfUser>();
export const targets = new Collection<Fields<api.EmployeeTarget>>();
export const targetFacts = new Collection<
  OfUser & { metric: api.TargetMetric; value: number; at: string }
>();
export const acknowledgements = new Collection<
  OfUser & { documentId: string; documentVersion: number; acknowledgedAt: string }
>();

export type Appeal = Omit<
  Fields<api.Appeal>,
  'bodyPreview' | 'authorUserName' | 'addresseeUserName'
> & { authorUserId: string };
export const appeals = new Collection<Appeal>();

export const NEW_UNIT = {
  slotsCount: 1,
  salaryAmount: null,
  shiftPattern: null,
  legalEntityId: null,
  instructionDocumentId: null,
  laborContractDocumentId: null,
  internalRulesDocumentId: null,
  regulationDocumentId: null,
  assignedUserId: null,
};

/** The id of a member of the caller's company. */
export function memberId(c: Ctx, userId: unknown): string {
  const member = memberOf(c.var.me.company, String(userId));
  if (!member) throw notFound('Сотрудник не найден.');
  return member.userId;
}

export type Period = { from: number; to: number };

/** `?from` and `?to` as instants; a plain date as `to` lasts until its end. */
export function periodOf(c: Ctx): Period {
  const { from = '', to = '' } = c.req.query();
  return {
    from: Date.parse(from) || Number.NEGATIVE_INFINITY,
    to: Date.parse(to.length === 10 ? `${to}T23:59:59.999Z` : to) || Number.POSITIVE_INFINITY,
  };
}

export const within =
  ({ from, to }: Period) =>
  ({ at }: { at: string }) =>
    Date.parse(at) >= from && Date.parse(at) <= to;

export const rounded = (value: number) => Math.round(value * 100) / 100;
export const sumOf = (values: unknown[]) =>
  rounded(values.reduce<number>((a, b) => a + Number(b), 0));
