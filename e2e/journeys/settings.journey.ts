import { deepEqual, equal } from 'node:assert/strict';
import { journey } from '../journey.ts';
import type { User } from '../user.ts';

async function seesMenuWithout(user: User, entry: string) {
  await user.taps('Меню');
  await user.sees('Задачи');
  await user.seesNo(entry);
  await user.taps('Закрыть');
}

journey('takes an entry out of the menu for good', async ({ user }) => {
  await user.open();
  await user.taps('Меню');
  await user.sees('Деньги');
  await user.taps('Закрыть');
  await user.taps('Отображение интерфейса');
  await user.sees(/^Меню приложения — (\d+) из \1$/);
  await user.taps(user.front.getByRole('switch', { name: 'Деньги', exact: true }));
  await user.taps('Сохранить');
  await seesMenuWithout(user, 'Деньги');
  await user.takesPicture('interface-display');
  await user.page.reload();
  await seesMenuWithout(user, 'Деньги');
});

journey('chooses what the bell rings for', async ({ user }) => {
  const colleague = await user.colleague('manager');
  const { user: me } = await user.api<{ user: { id: string } }>('GET', '/auth/profile');
  await user.open();
  await user.taps('Уведомления');
  await user.taps('Настройки уведомлений');
  // On another device; the save must leave both alone.
  const elsewhere = { eventFlags: { money: false }, timezone: 'Asia/Omsk' };
  await user.api('PATCH', '/notifications/preferences', elsewhere);
  await user.taps(user.front.getByRole('switch', { name: 'Задачи', exact: true }));
  await user.taps('Сохранить');
  await user.sees('Сохранено');
  type Stored = { eventFlags: { tasks: boolean; money: boolean }; timezone: string };
  const stored = await user.api<Stored>('GET', '/notifications/preferences');
  const { tasks, money } = stored.eventFlags;
  deepEqual([tasks, money, stored.timezone], [false, false, 'Asia/Omsk']);
  await user.takesPicture('notification-settings');
  await colleague.api('POST', '/tasks', { title: 'Сверить счета', assigneeUserId: me.id });
  equal((await user.api<unknown[]>('GET', '/notifications?limit=50')).length, 0);
  await user.page.reload();
  await user.sees('Типы уведомлений');
  equal(await user.front.getByRole('switch', { name: 'Задачи', exact: true }).isChecked(), false);
});
