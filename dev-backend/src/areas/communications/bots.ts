import type * as api from '@/api/commApi';
import { badRequest } from '../../core/errors';
import { adminsOnly, bodyOf, done, router, textOf } from '../../core/http';
import { Collection } from '../../core/store';

type Bot = api.MessengerBotConnection & { channel: api.MessengerChannel };

/** No messenger is ever contacted, so the token is not kept. */
export const bots = new Collection<Bot>();
const commSettings = new Collection<api.CommSettings>();

export function connectBot(company: { id: string }, channel: Bot['channel'], botUsername: string) {
  const table = bots.of(company);
  for (const { id } of table.where('channel', channel)) table.remove(id);
  table.insert({
    channel,
    botUsername,
    status: 'active',
    webhookStatus: 'ok',
    lastError: null,
    hasToken: true,
  });
}

export const botSettings = router();

for (const channel of ['telegram', 'max'] as const) {
  const path = `/company/settings/messenger/${channel}`;
  const botOf = (company: { id: string }) => bots.of(company).find('channel', channel);

  botSettings.get(path, adminsOnly, (c) =>
    c.json<api.MessengerBotConnection | null>(botOf(c.var.me.company)),
  );
  botSettings.post(path, adminsOnly, async (c) => {
    const token = textOf((await bodyOf(c)).token);
    if (!/^\S{10,}$/.test(token)) throw badRequest('Мессенджер не принял этот токен.');
    connectBot(c.var.me.company, channel, 'company_bot');
    return done(c);
  });
  botSettings.post(`${path}/test`, adminsOnly, (c) => {
    if (!botOf(c.var.me.company)) throw badRequest('Бот не подключён.');
    return done(c);
  });
  botSettings.delete(path, adminsOnly, (c) => {
    bots.of(c.var.me.company).remove(botOf(c.var.me.company)?.id ?? '');
    return done(c);
  });
}

const settingsOf = (company: { id: string }) =>
  commSettings.of(company).all()[0] ?? commSettings.of(company).insert({ retentionMonths: 12 });

botSettings.get('/company/settings/communications', adminsOnly, (c) =>
  c.json<api.CommSettings>(settingsOf(c.var.me.company)),
);

botSettings.patch('/company/settings/communications', adminsOnly, async (c) => {
  const { company } = c.var.me;
  const { retentionMonths = 0 } = await bodyOf<api.CommSettings>(c);
  if (!(retentionMonths > 0)) throw badRequest('Укажите срок хранения.');
  commSettings.of(company).update(settingsOf(company).id, { retentionMonths });
  return done(c);
});
