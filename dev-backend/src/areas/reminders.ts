import type { NewReminder } from '../../../mobile/src/api/remindersApi';
import { memberOf, members, userName } from '../core/accounts';
import type { Area } from '../core/area';
import { badRequest, notFound } from '../core/errors';
import { bodyOf, type Ctx, done, router, textOf } from '../core/http';
import { byText, pageOf } from '../core/lists';
import { sendMail } from '../core/mail';
import { beforeNotices, notices, notify } from '../core/notices';
import { preferencesOf } from '../core/notificationPreferences';
import type { Me } from '../core/sessions';
import { Collection, type Stored } from '../core/store';
import { daysFromNow, localDay } from '../core/time';

type Reminder = {
  userId: string;
  text: string;
  status: 'pending' | 'sent' | 'done' | 'snoozed' | 'cancelled';
  /** "common": the recipient's part of a reminder for several. */
  createdBy: 'user' | 'common';
  commonId: string | null;
  remindAtUtc: string;
  timezone: string;
  localDate: string;
  localTime: string;
  channel: 'email' | 'in_app';
};

type CommonReminder = {
  ownerId: string;
  text: string;
  dueAt: string;
  cancelled: boolean;
  /** Who has no more to do with it. */
  settledBy: string[];
};

const reminders = new Collection<Reminder>();
const commonReminders = new Collection<CommonReminder>();

/** The wall clock of an instant in a time zone. */
function clockIn(timezone: string, at: number) {
  // Sweden writes its dates as ISO does.
  const text = new Intl.DateTimeFormat('sv-SE', {
    timeZone: timezone,
    dateStyle: 'short',
    timeStyle: 'medium',
  }).format(at);
  const [localDate = '', localTime = ''] = text.split(' ');
  return { localDate, localTime };
}

const asUtc = ({ localDate, localTime }: { localDate: string; localTime: string }) =>
  Date.parse(`${localDate}T${localTime}Z`);

function whenOf({ localDate, localTime, timezone }: Partial<NewReminder>) {
  const wall = { localDate: textOf(localDate), localTime: textOf(localTime) };
  const zone = textOf(timezone);
  const wanted = asUtc(wall);
  if (Number.isNaN(wanted)) throw badRequest('Укажите дату и время.');
  try {
    // The offset of the first guess may be that of the other side of a clock change.
    let at = wanted;
    for (let step = 0; step < 2; step++) at += wanted - asUtc(clockIn(zone, at));
    return { ...wall, timezone: zone, remindAtUtc: new Date(at).toISOString() };
  } catch {
    throw badRequest('Неизвестный часовой пояс.');
  }
}

function contentOf(body: Partial<NewReminder>) {
  const text = textOf(body.text);
  if (!text) throw badRequest('Укажите текст напоминания.');
  return { text, ...whenOf(body) };
}

const channelOf = ({ channel }: Partial<NewReminder>): Reminder['channel'] =>
  channel === 'email' ? 'email' : 'in_app';

const mineOf = ({ company, user }: Me) => reminders.of(company).where('userId', user.id);

function mineAt(c: Ctx) {
  const found = reminders.of(c.var.me.company).get(c.req.param('id'));
  if (found?.userId !== c.var.me.user.id) throw notFound('Напоминание не найдено.');
  return found;
}

const isWaiting = ({ status }: Reminder) => status === 'pending' || status === 'snoozed';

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
    if (channel === 'email' && preferencesOf(me.company, me.user.id).channelFlags.email) {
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
  return c.json({ items: items.map(({ userId: _, commonId: __, ...reminder }) => reminder) });
});

own.post('/reminders', async (c) => {
  const { company, user } = c.var.me;
  const body = await bodyOf<NewReminder>(c);
  const { id } = reminders.of(company).insert({
    ...contentOf(body),
    channel: channelOf(body),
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

/** Whoever has answered a reminder need not be told of it any more. */
function hush({ company, user }: Me, reminderId: string) {
  for (const { id, readAt, payload } of notices.of(company).where('userId', user.id)) {
    if (readAt || payload.reminderId !== reminderId) continue;
    notices.of(company).update(id, { readAt: new Date().toISOString() });
  }
}

own.patch('/reminders/:id/status', async (c) => {
  const { me } = c.var;
  const { id, timezone } = mineAt(c);
  const { status, snoozeToUtc } = await bodyOf(c);
  if (status === 'snoozed') {
    const at = Date.parse(textOf(snoozeToUtc));
    if (Number.isNaN(at)) throw badRequest('Укажите, до какого времени отложить.');
    const remindAtUtc = new Date(at).toISOString();
    reminders.of(me.company).update(id, { status, remindAtUtc, ...clockIn(timezone, at) });
  } else if (status === 'done') {
    reminders.of(me.company).update(id, { status });
  } else {
    throw badRequest('Неизвестный статус напоминания.');
  }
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
  return c.json(
    members
      .where('companyId', company.id)
      .filter(({ userId }) => userId !== user.id)
      .map(({ userId }) => ({ id: userId, name: userName(userId) ?? '' }))
      .sort(byText(({ name }) => name)),
  );
});

const partOf = ({ company, user }: Me, commonId: string) =>
  reminders
    .of(company)
    .where('commonId', commonId)
    .find(({ userId }) => userId === user.id);

const concerns = (me: Me, { id, ownerId, settledBy }: Stored<CommonReminder>) =>
  !settledBy.includes(me.user.id) && (ownerId === me.user.id || partOf(me, id) !== undefined);

own.get('/reminders/common', (c) =>
  c.json(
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

type CommonContent = ReturnType<typeof contentOf> & Pick<Reminder, 'channel'>;

function remindSeveral(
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

own.post('/reminders/common', async (c) => {
  const { company, user } = c.var.me;
  const body = await bodyOf<NewReminder & { recipientIds: string[] }>(c);
  const recipientIds = Array.isArray(body.recipientIds) ? body.recipientIds : [];
  if (recipientIds.length === 0) throw badRequest('Выберите получателей.');
  if (!recipientIds.every((id) => memberOf(company, id))) {
    throw badRequest('Среди получателей есть те, кто не работает в компании.');
  }
  const content = { ...contentOf(body), channel: channelOf(body) };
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

own.post('/reminders/common/:id/done', (c) => {
  settle(c.var.me, commonAt(c), 'done');
  return done(c);
});

/** Its author takes it back from everybody, a recipient leaves it alone. */
own.post('/reminders/common/:id/delete', (c) => {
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

beforeNotices(ring);

const HOUR = 3_600_000;
const ZONE = 'Europe/Moscow';

const contentAt = (text: string, days: number, time: string): CommonContent => ({
  text,
  channel: 'in_app',
  ...whenOf({ localDate: localDay(daysFromNow(days)), localTime: `${time}:00`, timezone: ZONE }),
});

export const remindersArea: Area = {
  routes: [own],
  seedDemo({ company, person }) {
    const personal = [
      ['Анна Соколова', 'Подписать акт по клинике', 1, '10:00'],
      ['Анна Соколова', 'Продлить полис ОСАГО на «Газель»', 6, '12:00'],
      ['Анна Соколова', 'Поздравить Марину с днём рождения', -1, '09:30'],
      ['Дмитрий Волков', 'Отправить смету кофейне «Зерно»', 1, '11:00'],
    ] as const;
    const own = { status: 'pending', createdBy: 'user', commonId: null } as const;
    for (const [name, text, days, time] of personal) {
      reminders.of(company).insert({
        ...own,
        ...contentAt(text, days, time),
        userId: person(name).id,
        status: days < 0 ? 'done' : 'pending',
      });
    }
    // Rings at the first look, whatever the hour.
    const justNow = Math.floor(Date.now() / HOUR) * HOUR;
    reminders.of(company).insert({
      ...own,
      ...clockIn(ZONE, justNow),
      text: 'Позвонить Роману из «ТеплоСнаб»: когда привезут котёл',
      userId: person('Анна Соколова').id,
      remindAtUtc: new Date(justNow).toISOString(),
      timezone: ZONE,
      channel: 'in_app',
    });
    const idsOf = (...names: Parameters<typeof person>[0][]) =>
      names.map((name) => person(name).id);
    remindSeveral(
      company,
      person('Ольга Миронова').id,
      idsOf('Анна Соколова', 'Дмитрий Волков', 'Сергей Кузнецов'),
      contentAt('Сдать авансовые отчёты за месяц', 2, '17:00'),
    );
    remindSeveral(
      company,
      person('Анна Соколова').id,
      idsOf('Сергей Кузнецов', 'Руслан Ахметов', 'Павел Тихонов'),
      contentAt('Планёрка по клинике: взять сметы и график', 3, '09:30'),
    );
  },
};
