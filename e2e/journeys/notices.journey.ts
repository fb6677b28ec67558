import { equal } from 'node:assert/strict';
import { journey } from '../journey.ts';
import { eventually, type User } from '../user.ts';

const heading = (user: User, name: string) => user.heading(name).filter({ visible: true });

/** The number on the bell; the button's name is its label, the badge its text. */
const badge = (user: User) => user.control('Уведомления').first().innerText();

/** Nothing is pushed here: the bell refetches when the app returns to the foreground. */
const comesBack = (user: User) => user.page.reload();

journey('hears of a task from a colleague and opens it', async ({ user }) => {
  const colleague = await user.colleague('manager', 'Пётр Сомов');
  const { user: me } = await user.api<{ user: { id: string } }>('GET', '/auth/profile');
  await user.open();
  await user.taps('Дашборд');
  const task = { title: 'Сверить счета за окна', assigneeUserId: me.id };
  const { id } = await colleague.api<{ id: string }>('POST', '/tasks', task);
  await colleague.api('POST', `/tasks/${id}/messages`, { body: 'Жду до пятницы' });
  await comesBack(user);
  await eventually(async () => equal(await badge(user), '2'));

  await user.taps('Уведомления');
  await user.sees('Личные уведомления', 'Пётр Сомов ставит вам задачу', 'Жду до пятницы');
  await user.takesPicture('bell');
  await user.taps(/Жду до пятницы/);
  await heading(user, task.title).waitFor();
  await user.sees('Жду до пятницы');
  // Both were about this task.
  await eventually(async () => {
    const notices = await user.api<{ readAt: string | null }[]>('GET', '/notifications?limit=50');
    equal(notices.filter(({ readAt }) => !readAt).length, 0);
  });
});

journey('marks everything read at once', async ({ user }) => {
  const colleague = await user.colleague('manager');
  await user.open();
  // From now on events of the company are news, too.
  await user.taps('Уведомления');
  await user.sees('Новых уведомлений пока нет');
  await user.taps('Закрыть');
  await colleague.api('POST', '/documents', { title: 'Договор поставки' });
  await comesBack(user);
  await eventually(async () => equal(await badge(user), '1'));
  await user.taps('Уведомления');
  await user.sees('Документ - Создание', 'Новое');
  await user.taps('Прочитать все');
  await user.sees('Прочитано');
  await user.seesNo('Новое');
  await user.taps('Закрыть');
  await eventually(async () => equal(await badge(user), ''));
  await comesBack(user);
  await user.taps('Уведомления');
  await user.sees('Прочитано');
});

journey('reads the chronicle page by page', async ({ user }) => {
  for (let day = 1; day <= 31; day++) {
    await user.api('POST', '/documents', { title: `Накладная ${day}` });
  }
  await user.open();
  await user.taps('Уведомления');
  await user.taps('Открыть хронику');
  await user.sees('Сегодня', /Накладная 31/);
  await user.takesPicture('chronicle');
  // The pager is below the rows rendered so far, so it moves until the last one has mounted.
  await eventually(async () => {
    await user.control('Вперёд').scrollIntoViewIfNeeded();
    equal(await user.text(/Накладная 2(?!\d)/).count(), 1);
  });
  await user.taps('Вперёд');
  await user.sees(/Накладная 1(?!\d)/);
  await user.seesNo(/Накладная 31/);
  await user.taps('Назад');
  await user.sees(/Накладная 31/);
});

journey('follows a notice to a module that is in no menu', async ({ user }) => {
  const colleague = await user.colleague('manager');
  const { user: me } = await user.api<{ user: { id: string } }>('GET', '/auth/profile');
  await colleague.api('POST', '/tasks', { title: 'Вызвать мастера', assigneeUserId: me.id });
  await user.api('PATCH', '/ui-display-preferences', { hiddenNavKeys: ['tasks'] });
  await user.open();
  await user.tapsTab('Деньги');
  equal(await user.control('Задачи').count(), 0);
  await user.taps('Уведомления');
  await user.taps(/Вызвать мастера/);
  await heading(user, 'Вызвать мастера').waitFor();
});
