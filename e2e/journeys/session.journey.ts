import { equal, notEqual } from 'node:assert/strict';
import { journey } from '../journey.ts';

journey('starts where a member of the company may work', async ({ user: owner }) => {
  const both = { read: true, write: true };
  const foreman = await owner.colleague('employee', 'Сергей Кузнецов', { tasks: both });
  await Promise.all([owner.open(), foreman.open()]);
  await owner.sees('Дашборд', 'Деньги', 'Задачи');
  await owner.takesPicture('start');
  await foreman.sees('Задачи');
  await foreman.seesNo('Деньги');
});

journey('saves what was typed before the session had to be renewed', async ({ user }) => {
  await user.open();
  await user.taps('Задачи');
  await user.types('Новая задача…', 'Позвонить в банк');
  const heldToken = () => user.page.evaluate(() => localStorage.getItem('mobile-access-token'));
  const expired = await heldToken();
  await user.api('POST', '/dev/expire-access-token', { accessToken: expired });
  await user.taps('Создать');
  await user.sees('Задача создана');
  notEqual(await heldToken(), expired);
  equal((await user.api<{ total: number }>('GET', '/tasks')).total, 1);
});

journey('says why an invitation does not open during a session', async ({ user }) => {
  await user.open();
  await user.sees('Дашборд');
  await user.page.evaluate(() =>
    new BroadcastChannel('app-links').postMessage(`${location.origin}/register?inviteToken=1`),
  );
  await user.sees('Чтобы открыть эту ссылку, сначала выйдите из аккаунта.');
});
