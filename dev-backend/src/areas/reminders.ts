import type * as api from '@/api/remindersApi';
import type { NewReminder } from '@/api/remindersApi';
import { members, userName } from '../core/accounts';
import type { Area } from '../core/area';
import { notFound } from '../core/errors';
import { bodyOf, type Ctx, done, router } from '../core/http';
import { byText, pageOf } from '../core/lists';
import { sendMail } from '../core/mail';
import { beforeNotices, notify } from '../core/notices';
import { preferencesOf } from '../core/notificationPreferences';
import type { Me } from '../core/sessions';
import { commonRoutes } from './reminders/common';
import { seedReminders } from './reminders/demo';
import { clockIn, contentOf, hush, isWaiting, type Reminder, reminders } from './reminders/records';

const mineOf = ({ company, user }: Me) => reminders.of(company).where('userId', user.id);

function mineAt(c: Ctx) {
  const found = reminders.of(c.var.me.company).get(c.req.param('id'));
  if (found?.userId !== c.var.me.user.id) throw notFound('Напоминание не найдено.');
  return found;
}

/** Rings for what has become due since the last look. */
function ring(me: Me) {
  const now = new Date().toISOString();
  for (const reminder of mineOf(me)) {
    if (!isWaiting(reminder) || reminder.remindAtUtc > now) continue;
    const { id, text, remindAtUtc, channel } = reminder;
    reminders.of(me.company).update(id, { status: 'sent' });
    notify(me.company, [me.user.id], {
      type: 'reminder_due',
      title: 'Напоминание',
      body: text,
      createdAt: remindAtUtc,
      payload: {
        kind: 'reminder_due',
        entityType: 'advisor_reminder',
        entityId: id,
        reminderId: id,
        text,
      },
    });
    if (channel === 'email' && preferencesOf(me.company, me.user.id).channelFlags?.email) {
      sendMail(me.user.email, 'Напоминание', text);
    }
  }
}

/** What still wants something comes first, the earliest on top; then what is done, the latest on top. */
function inOrder(a: Reminder, b: Reminder) {
  const [doneA, doneB] = [a.status === 'done', b.status === 'done'];
  if (doneA !== doneB) return doneA ? 1 : -1;
  const earlier = a.remindAtUtc < b.remindAtUtc ? -1 : 1;
  return doneA ? -earlier : earlier;
}

const own = router();

own.get('/reminders', (c) => {
  ring(c.var.me);
  const { items } = pageOf(c, mineOf(c.var.me).sort(inOrder), 100);
  return c.json<api.ReminderList>({
    items: items.map(({ userId: _, commonId: __, ...reminder }) => reminder),
  });
});

own.post('/reminders', async (c) => {
  const { company, user } = c.var.me;
  const body = await bodyOf<NewReminder>(c);
  const { id } = reminders.of(company).insert({
    ...contentOf(body),
    channel: body.channel,
    userId: user.id,
    status: 'pending',
    createdBy: 'user',
    commonId: null,
  });
  return c.json({ id }, 201);
});

own.patch('/reminders/:id', async (c) => {
  const before = mineAt(c);
  const content = contentOf(await bodyOf<NewReminder>(c));
  // Only another time makes it ring once more.
  const isMoved = content.remindAtUtc.slice(0, 16) !== before.remindAtUtc.slice(0, 16);
  reminders
    .of(c.var.me.company)
    .update(before.id, isMoved ? { ...content, status: 'pending' } : { text: content.text });
  return done(c);
});

own.patch('/reminders/:id/status', async (c) => {
  const { me } = c.var;
  const { id, timezone } = mineAt(c);
  const sent = await bodyOf<Parameters<typeof api.updateReminderStatus>[1]>(c);
  const { status } = sent;
  if (sent.status === 'snoozed') {
    const remindAtUtc = sent.snoozeToUtc;
    const clock = clockIn(timezone, Date.parse(remindAtUtc));
    reminders.of(me.company).update(id, { status, remindAtUtc, ...clock });
  } else reminders.of(me.company).update(id, { status });
  hush(me, id);
  return done(c);
});

own.delete('/reminders/:id', (c) => {
  const { id } = mineAt(c);
  hush(c.var.me, id);
  reminders.of(c.var.me.company).remove(id);
  return done(c);
});

own.get('/reminders/staff', (c) => {
  const { company, user } = c.var.me;
  return c.json<api.ReminderStaffMember[]>(
    members
      .where('companyId', company.id)
      .filter(({ userId }) => userId !== user.id)
      .map(({ userId }) => ({ id: userId, name: userName(userId) ?? '' }))
      .sort(byText(({ name }) => name)),
  );
});

beforeNotices(ring);

export const remindersArea: Area = { routes: [own, commonRoutes], seedDemo: seedReminders };
