import type * as api from '@/api/remindersApi';
import type { NewReminder } from '@/api/remindersApi';
import { memberOf, userName } from '../../core/accounts';
import { badRequest, notFound } from '../../core/errors';
import { bodyOf, type Ctx, done, router } from '../../core/http';
import type { Me } from '../../core/sessions';
import type { Stored } from '../../core/store';
import {
  type CommonReminder,
  commonReminders,
  contentOf,
  hush,
  isWaiting,
  type Reminder,
  reminders,
} from './records';

const partOf = ({ company, user }: Me, commonId: string) =>
  reminders
    .of(company)
    .where('commonId', commonId)
    .find(({ userId }) => userId === user.id);

const concerns = (me: Me, { id, ownerId, settledBy }: Stored<CommonReminder>) =>
  !settledBy.includes(me.user.id) && (ownerId === me.user.id || partOf(me, id) !== undefined);

/** Reminders for several people. */
export const commonRoutes = router();

commonRoutes.get('/reminders/common', (c) =>
  c.json<api.CommonReminder[]>(
    commonReminders
      .of(c.var.me.company)
      .all()
      .filter((common) => concerns(c.var.me, common))
      .sort((a, b) => (a.dueAt < b.dueAt ? -1 : 1))
      .map(({ id, text, dueAt, ownerId, cancelled }) => ({
        id,
        text,
        dueAt,
        cancelled,
        ownerName: userName(ownerId) ?? '',
      })),
  ),
);

export type CommonContent = ReturnType<typeof contentOf> & Pick<Reminder, 'channel'>;

export function remindSeveral(
  company: { id: string },
  ownerId: string,
  recipientIds: string[],
  content: CommonContent,
) {
  const { text, remindAtUtc: dueAt } = content;
  const common = { ownerId, text, dueAt, cancelled: false, settledBy: [] };
  const { id: commonId } = commonReminders.of(company).insert(common);
  for (const userId of new Set(recipientIds)) {
    const part = { userId, commonId, createdBy: 'common', status: 'pending' } as const;
    reminders.of(company).insert({ ...content, ...part });
  }
  return commonId;
}

commonRoutes.post('/reminders/common', async (c) => {
  const { company, user } = c.var.me;
  const body = await bodyOf<NewReminder & { recipientIds: string[] }>(c);
  const { recipientIds } = body;
  if (recipientIds.length === 0) throw badRequest('Выберите получателей.');
  if (!recipientIds.every((id) => memberOf(company, id))) {
    throw badRequest('Среди получателей есть те, кто не работает в компании.');
  }
  const content = { ...contentOf(body), channel: body.channel };
  return c.json({ id: remindSeveral(company, user.id, recipientIds, content) }, 201);
});

function commonAt(c: Ctx) {
  const { me } = c.var;
  const common = commonReminders.of(me.company).get(c.req.param('id'));
  if (!common || !concerns(me, common)) throw notFound('Напоминание не найдено.');
  return common;
}

function settle(me: Me, { id, settledBy }: Stored<CommonReminder>, status: 'done' | 'cancelled') {
  commonReminders.of(me.company).update(id, { settledBy: [...settledBy, me.user.id] });
  const part = partOf(me, id);
  if (!part) return;
  reminders.of(me.company).update(part.id, { status });
  hush(me, part.id);
}

commonRoutes.post('/reminders/common/:id/done', (c) => {
  settle(c.var.me, commonAt(c), 'done');
  return done(c);
});

/** Its author takes it back from everybody, a recipient leaves it alone. */
commonRoutes.post('/reminders/common/:id/delete', (c) => {
  const { me } = c.var;
  const common = commonAt(c);
  if (common.ownerId === me.user.id) {
    commonReminders.of(me.company).update(common.id, { cancelled: true });
    const table = reminders.of(me.company);
    for (const part of table.where('commonId', common.id)) {
      if (isWaiting(part)) table.update(part.id, { status: 'cancelled' });
    }
  }
  settle(me, common, 'cancelled');
  return done(c);
});
