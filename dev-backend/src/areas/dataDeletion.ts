import type * as api from '@/api/dataDeletionApi';
import { memberOf, members, users } from '../core/accounts';
import type { Area } from '../core/area';
import { chronicle } from '../core/chronicle';
import { badRequest } from '../core/errors';
import { adminsOnly, bodyOf, done, router, textOf } from '../core/http';
import { newestFirst } from '../core/lists';
import { endSessionsOf } from '../core/sessions';
import { Collection } from '../core/store';
import { DAY_MS } from '../core/time';

type DeletionRequest = {
  userId: string;
  status: 'pending' | 'approved' | 'rejected' | 'executed';
  processedAt: string | null;
  reason: string | null;
};

const deletionRequests = new Collection<DeletionRequest>();

const own = router();

own.post('/auth/request-data-deletion', (c) => {
  const { company, user } = c.var.me;
  const requests = deletionRequests.of(company);
  const waiting = requests.where('userId', user.id).some(({ status }) => status === 'pending');
  if (!waiting) {
    requests.insert({ userId: user.id, status: 'pending', processedAt: null, reason: null });
    chronicle(c.var.me, 'user', 'Запрос на удаление данных', user.id, { email: user.email });
  }
  return done(c);
});

own.get('/auth/data-deletion-requests', adminsOnly, (c) => {
  const { status } = c.req.query();
  return c.json<api.DataDeletionRequest[]>(
    deletionRequests
      .of(c.var.me.company)
      .all()
      .filter((request) => !status || request.status === status)
      .sort(newestFirst),
  );
});

own.post('/auth/data-deletion-requests/:id/process', adminsOnly, async (c) => {
  const { company } = c.var.me;
  const request = deletionRequests.at(c, 'Запрос не найден.');
  const { status, reason } = await bodyOf<api.DataDeletionDecision>(c);
  if (status === 'executed') forgetPerson(company, request.userId);
  deletionRequests.of(company).update(request.id, {
    status,
    reason: textOf(reason) || null,
    processedAt: new Date().toISOString(),
  });
  chronicle(c.var.me, 'user', 'Решение по удалению данных', request.userId, { status });
  return done(c);
});

/** The person leaves the company; the account goes with the last company it was in. */
function forgetPerson(company: { id: string }, userId: string) {
  const member = memberOf(company, userId);
  if (member?.roleInCompany === 'owner') {
    throw badRequest('Нельзя удалить данные владельца компании.');
  }
  if (member) members.remove(member.id);
  endSessionsOf(userId, company.id);
  if (!members.find('userId', userId)) {
    users.update(userId, {
      name: 'Удалённый пользователь',
      email: `${userId}@deleted.invalid`,
      phone: null,
      passwordHash: '',
      uiDisplayPreferences: null,
    });
  }
}

own.post('/auth/retention/cleanup', adminsOnly, (c) => {
  const days = Number(c.req.query('deletionRequestsOlderThanDays') ?? 180);
  const before = new Date(Date.now() - days * DAY_MS).toISOString();
  const requests = deletionRequests.of(c.var.me.company);
  const old = requests.all().filter(({ processedAt }) => processedAt && processedAt < before);
  for (const { id } of old) requests.remove(id);
  return c.json({ deletedRequests: old.length });
});

/** Who wants their data deleted, and what becomes of it. */
export const dataDeletion: Area = { routes: [own] };
