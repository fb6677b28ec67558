import { deepEqual } from 'node:assert/strict';
import type { Locator } from 'playwright-core';
import { journey } from '../journey.ts';
import { eventually, type User } from '../user.ts';

type Row = { id: string; [member: string]: unknown };
type Miss = {
  /** Whose finger it is, if not the owner's. */
  by?: User;
  /** What the finger is aimed at. */
  target: string | RegExp | Locator;
  /** Lets something else slide under the finger. */
  moves: () => unknown;
  /** What the user does after the miss, if it is more than another tap at the target. */
  next?: () => Promise<unknown>;
  stored: () => Promise<unknown>;
  expected: unknown;
};

/** A colleague's change, which the app shows when it comes back to the foreground. */
const elsewhere = (user: User, change: () => Promise<unknown>) => async () => {
  await change();
  await user.returns();
};

/** What `tell` says about each stored record, without those of which it says `false`. */
async function told(user: User, path: string, tell: (row: Row) => unknown) {
  const found = await user.api<Row[] | { items: Row[] }>('GET', path);
  return ('items' in found ? found.items : found).map(tell).filter((it) => it !== false);
}

/** The button of the row with this text: the smallest part of the screen that has both. */
const buttonOf = (user: User, text: string, name: string) => {
  const button = user.page.getByRole('button', { name, exact: true });
  const row = user.page.locator('div').filter({ has: user.page.getByText(text) });
  return row.filter({ has: button }).last().getByRole('button', { name, exact: true });
};

async function stageIds(user: User) {
  const [pipeline] = await user.api<{ stages: Row[] }[]>('GET', '/crm/pipelines');
  return new Map(pipeline?.stages.map(({ id, name }) => [name, id]));
}

async function contactsIn(user: User, stage: string) {
  const stageId = (await stageIds(user)).get(stage);
  return told(user, '/crm/contacts', (one) => one.stageId === stageId && one.name);
}

const CASES: Record<string, (user: User) => Promise<Miss>> = {
  'chooses no legal entity that another order puts under the finger': async (user) => {
    const path = '/companies/legal-entities';
    const add = (name: string) => user.api<Row>('POST', path, { name });
    const first = await add('Альфа');
    const meant = await add('Бета');
    await add('Гамма');
    await user.opensModule('projects');
    await user.types('Название нового проекта', 'Дом');
    await user.taps(/^Юрлицо \(обязательно\)/);
    return {
      target: 'Бета',
      moves: elsewhere(user, () => user.api('PATCH', `${path}/${first.id}`, { name: 'Яуза' })),
      next: async () => {
        await user.taps('Бета');
        await user.taps('Создать проект');
      },
      stored: () => told(user, '/projects', ({ legalEntityId }) => legalEntityId),
      expected: [meant.id],
    };
  },

  'chooses no project whose list has just loaded': async (user) => {
    await user.api('POST', '/projects', { name: 'Баня' });
    const { id } = await user.api<Row>('POST', '/tasks', { title: 'Акт' });
    const list = await user.network.hold(/^GET \/projects/);
    await user.opensModule('tasks', { highlightTaskId: id });
    await user.taps('Карточка');
    await user.taps('Редактировать карточку');
    await user.types('Название', 'Смета');
    await user.taps(/^Проект:/);
    return {
      target: 'Без проекта',
      moves: list.release,
      next: async () => {
        await user.taps('Без проекта');
        await user.taps('Сохранить изменения');
      },
      stored: () => told(user, '/tasks', ({ title, projectId }) => [title, projectId]),
      expected: [['Смета', null]],
    };
  },

  'binds no stranger’s chat': async (user) => {
    await user.api('POST', '/company/settings/messenger/telegram', { token: '1234567890:demo' });
    const contact = await user.api<Row>('POST', '/crm/contacts', { name: 'Андрей' });
    const other = await user.api<Row>('POST', '/crm/contacts', { name: 'Олег' });
    for (const chatId of ['3', '2', '1']) {
      const message = { chatId, name: `Андрей ${chatId}`, text: 'Добрый день' };
      await user.api('POST', '/dev/incoming-message', message);
    }
    const path = '/crm/communications';
    const first = { channel: 'telegram', externalChatId: '1', crmContactId: other.id };
    await user.opensModule('crm', { openContactId: contact.id });
    await user.taps('Почта и переписка');
    await user.taps('Telegram');
    return {
      target: 'Андрей 2 · привязать',
      moves: elsewhere(user, () => user.api('POST', `${path}/threads/open`, first)),
      stored: () =>
        told(user, `${path}/contacts/${contact.id}/threads`, (one) => one.externalChatId),
      expected: ['2'],
    };
  },

  'deletes no reminder but those meant': async (user) => {
    for (const [index, text] of ['Анна', 'Борис', 'Вера'].entries()) {
      const day = { localDate: `2099-01-0${index + 1}`, timezone: 'Europe/Moscow' };
      const reminder = { text, channel: 'in_app', localTime: '09:00', ...day };
      await user.api('POST', '/reminders', reminder);
    }
    await user.open();
    await user.taps('Напоминания');
    const deletion = await user.network.hold('DELETE /reminders/:id');
    await user.taps(buttonOf(user, 'Анна', 'Удалить'));
    await deletion.arrived;
    return {
      target: buttonOf(user, 'Борис', 'Удалить'),
      moves: deletion.release,
      stored: () => told(user, '/reminders', ({ text }) => text),
      expected: ['Вера'],
    };
  },

  'moves no neighbour of the contact meant': async (user) => {
    const add = (name: string) => user.api<Row>('POST', '/crm/contacts', { name });
    await add('Вера');
    await add('Борис');
    const first = await add('Анна');
    const stageId = (await stageIds(user)).get('Переговоры');
    await user.opensModule('crm');
    return {
      target: 'Перенести на этап: Борис',
      moves: elsewhere(user, () =>
        user.api('PATCH', `/crm/contacts/${first.id}/stage`, { stageId }),
      ),
      next: async () => {
        await user.taps('Перенести на этап: Борис');
        await user.taps('Договор');
      },
      stored: () => contactsIn(user, 'Договор'),
      expected: ['Борис'],
    };
  },

  'moves a contact to no stage but the one meant': async (user) => {
    await user.api('POST', '/crm/contacts', { name: 'Анна' });
    const stages = await stageIds(user);
    await user.opensModule('crm');
    await user.taps('Перенести на этап: Анна');
    return {
      target: 'Предложение',
      moves: elsewhere(user, async () => {
        // The dialog stays in the middle: without two of its rows the others lie one row lower.
        for (const name of ['Успешная сделка', 'Не состоялось']) {
          await user.api('DELETE', `/crm/stages/${stages.get(name)}`);
        }
      }),
      stored: () => contactsIn(user, 'Предложение'),
      expected: ['Анна'],
    };
  },

  'creates no counterparty while deals are unlinked': async (user) => {
    const contact = await user.api<Row>('POST', '/crm/contacts', { name: 'Анна' });
    const client = await user.api<Row>('POST', '/money/counterparties', { name: 'Зерно' });
    for (const name of ['Баня', 'Веранда']) {
      const drafts = '/money/deal-wizard/drafts';
      const dealSnapshot = { name, counterpartyId: client.id };
      const { id } = await user.api<Row>('POST', drafts, { dealSnapshot });
      const { deal } = await user.api<{ deal: Row }>('POST', `${drafts}/${id}/commit`, {});
      await user.api('POST', `/crm/contacts/${contact.id}/deals`, { dealId: deal.id });
    }
    await user.opensModule('crm', { openContactId: contact.id });
    await user.taps('Сделки и связи');
    const removal = await user.network.hold('DELETE /crm/contacts/:id/deals/:deal');
    await user.taps(user.control('Отвязать').first());
    await removal.arrived;
    return {
      target: user.control('Отвязать').last(),
      moves: removal.release,
      stored: async () => {
        const path = `/crm/contacts/${contact.id}`;
        const { dealLinks, counterpartyId } = await user.api<Row>('GET', path);
        return [dealLinks, counterpartyId];
      },
      expected: [[], null],
    };
  },

  'confirms no material that took the place of another': async (owner) => {
    const user = await owner.colleague('employee');
    const { user: me } = await user.api<{ user: Row }>('GET', '/auth/profile');
    await owner.api('POST', '/training/sections', { title: 'Охрана труда' });
    const [section] = await owner.api<Row[]>('GET', '/training/sections');
    const sectionIds = [section?.id];
    await owner.api('PATCH', `/people/members/${me.id}/training-sections`, { sectionIds });
    const path = `/training/sections/${section?.id}/materials`;
    const add = (title: string) =>
      owner.api<Row>('POST', path, { title, type: 'text', isPublished: true });
    const first = await add('Памятка');
    await add('Инструкция');
    await user.opensModule('training');
    return {
      by: user,
      target: 'Ознакомлен',
      moves: elsewhere(user, async () => {
        await owner.api('DELETE', `/training/materials/${first.id}`);
        await add('Приказ');
      }),
      next: async () => {
        await user.taps(/^Приказ/);
        await user.taps('Ознакомлен');
      },
      stored: () => told(user, path, ({ acknowledged, title }) => acknowledged && title),
      expected: ['Приказ'],
    };
  },

  'signs no document that a colleague has just sent to review': async (user) => {
    const { id } = await user.api<Row>('POST', '/documents', { title: 'Договор' });
    await user.opensModule('documents', { highlightDocId: id });
    return {
      target: 'На согласование',
      moves: elsewhere(user, () => user.api('PATCH', `/documents/${id}`, { status: 'review' })),
      next: () => user.taps('Вернуть в черновик'),
      stored: () => told(user, '/documents', ({ status }) => status),
      expected: ['draft'],
    };
  },

  'switches on no cash register but the one meant': async (user) => {
    const [entity] = await user.api<Row[]>('GET', '/companies/legal-entities');
    const path = '/fiscal/connections';
    const add = async (providerCompanyRef: string) => {
      const register = { provider: 'atol', providerCompanyRef, activeKey: 'key' };
      const { id } = await user.api<Row>('POST', path, { ...register, legalEntityId: entity?.id });
      await user.api('POST', `${path}/${id}`, { status: 'disabled' });
    };
    await add('old');
    await user.opensModule('fiscal');
    return {
      target: buttonOf(user, 'atol / old', 'Активировать'),
      moves: elsewhere(user, () => add('new')),
      stored: () => told(user, path, (one) => one.status === 'active' && one.providerCompanyRef),
      expected: ['old'],
    };
  },

  'switches off no connection but the one meant': async (user) => {
    const path = '/integration/moysklad-connections';
    const add = async (name: string) => {
      const entity = await user.api<Row>('POST', '/companies/legal-entities', { name });
      const connection = { legalEntityId: entity.id, token: 'token-of-the-shop' };
      return user.api<Row>('POST', path, connection);
    };
    const meant = await add('Бета');
    await user.opensModule('integrations');
    await user.taps('МойСклад');
    return {
      target: buttonOf(user, 'Бета', 'Выкл'),
      moves: elsewhere(user, () => add('Альфа')),
      stored: () => told(user, path, ({ status, id }) => status === 'disabled' && id),
      expected: [meant.id],
    };
  },

  'makes no other warehouse the default': async (user) => {
    const path = '/inventory/warehouses';
    const add = (code: string, isDefault = false) =>
      user.api<Row>('POST', path, { code, name: code, isDefault });
    const first = await add('A');
    await add('B', true);
    await add('C');
    await user.opensModule('inventory', { openSection: 'warehouses' });
    return {
      target: user.page.getByLabel('Склад B').getByRole('switch'),
      moves: elsewhere(user, () => user.api('DELETE', `${path}/${first.id}`)),
      stored: () => told(user, path, ({ isDefault, code }) => isDefault && code),
      expected: [],
    };
  },

  'deletes no other product group when a failed refetch is repaired': async (user) => {
    const path = '/inventory/product-groups';
    const [warehouse] = await user.api<Row[]>('GET', '/inventory/warehouses');
    for (const name of ['Болты', 'Гайки', 'Доски']) {
      await user.api('POST', path, { name, kind: 'mixed', warehouseId: warehouse?.id });
    }
    await user.opensModule('inventory');
    await user.taps('Группы');
    await user.sees('Доски');
    const reconnect = await user.network.fail(`GET ${path}`, 'offline');
    await user.returns();
    await user.sees('Не удалось обновить');
    reconnect();
    return {
      target: buttonOf(user, 'Гайки', 'Удалить'),
      moves: () => user.returns(),
      stored: () => told(user, path, ({ name }) => name),
      expected: ['Болты', 'Доски'],
    };
  },

  'counts no other product': async (user) => {
    const [warehouse] = await user.api<Row[]>('GET', '/inventory/warehouses');
    const add = async (sku: string) => {
      const { id } = await user.api<Row>('POST', '/inventory/products', { sku, name: sku });
      const receipt = { warehouseId: warehouse?.id, productId: id, qty: '10' };
      await user.api('POST', '/inventory/inventory-receipt', receipt);
    };
    for (const sku of ['К2', 'К3', 'К4']) await add(sku);
    await user.opensModule('inventory', { openSection: 'adjustment' });
    return {
      target: user.field('Факт: К3'),
      moves: elsewhere(user, () => add('К1')),
      next: () => user.page.keyboard.type('7'),
      stored: () =>
        user.page
          .getByLabel(/^Факт: /)
          .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value)),
      expected: ['', '', '', ''],
    };
  },

  'chooses no value of a conflict that has just come up': async (user) => {
    const { id } = await user.api<Row>('POST', '/presentations', { title: 'Веранда' });
    const path = `/presentations/${id}/structure`;
    const conflict = async () => {
      const { current } = await user.api<{ current: { conflicts: Row[] } }>('GET', path);
      return current.conflicts[0];
    };
    const creates = () => user.api('POST', `${path}/generate`, {});
    await creates();
    const choice = { conflictId: (await conflict())?.id, chosenValue: '8 недель' };
    await user.api('POST', `${path}/conflicts/resolve`, choice);
    await user.opensModule('presentations', { openPresentationId: id });
    return {
      target: /^#1/,
      moves: elsewhere(user, creates),
      stored: async () => (await conflict())?.chosenValue,
      expected: null,
    };
  },

  'creates no task but the one meant': async (user) => {
    const asks = (message: string, conversationId?: unknown) =>
      user.api<Row>('POST', '/advisor/message', { message, conversationId });
    const { conversationId } = await asks('Создай задачу Акт');
    await user.opensModule('advisor');
    return {
      target: 'Создать задачу «Акт»',
      moves: elsewhere(user, () => asks('Создай задачу Смета', conversationId)),
      stored: () => told(user, '/tasks', ({ title }) => title),
      expected: ['Акт'],
    };
  },
};

for (const [title, prepare] of Object.entries(CASES)) {
  const run = async (owner: User) => {
    const { by: user = owner, target, moves, next, stored, expected } = await prepare(owner);
    await user.tapsTooLate(target, moves);
    await (next ? next() : user.taps(target));
    await eventually(async () => deepEqual(await stored(), expected));
  };
  journey(`a finger that is late ${title}`, run, { seconds: 60 });
}
