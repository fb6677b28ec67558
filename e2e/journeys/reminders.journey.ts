import { deepEqual, equal } from 'node:assert/strict';
import { journey } from '../journey.ts';
import { eventually, type User } from '../user.ts';

/** The number on the alarm clock of the header. */
const badge = (user: User) => user.control('Напоминания').first().innerText();

journey('is reminded, puts it off by an hour and gets it done', async ({ user }) => {
  await user.open();
  await user.taps('Напоминания');
  await user.sees('Напоминаний пока нет.');
  await user.taps('Создать');
  await user.sees('Заполните текст и дату');
  await user.types('Что напомнить', 'Позвонить в банк');
  await user.picksDay(/^Дата: /, '2025-03-03');
  await user.taps('Создать');
  // That day is over, so it rings at once.
  await user.sees('Сохранено', '03.03.2025, 09:00 · Отправлено');
  await user.taps('Закрыть');
  await user.page.reload();
  await eventually(async () => equal(await badge(user), '1'));

  await user.taps('Напоминания');
  await user.taps('+1 час');
  await user.sees(/· Отложено$/);
  await user.takesPicture('reminders');
  await user.taps('Готово');
  await user.sees(/· Выполнено$/);
  await user.taps('Закрыть');
  await eventually(async () => equal(await badge(user), ''));
});

journey('a new reminder does not replace one whose edit got no response', async ({ user }) => {
  type List = { items: { text: string }[] };
  const stored = async () =>
    (await user.api<List>('GET', '/reminders?limit=200')).items.map(({ text }) => text).sort();
  await user.open();
  await user.taps('Напоминания');
  await user.types('Что напомнить', 'Банк');
  await user.taps('Создать');
  await user.taps('Изменить');
  await user.types('Что напомнить', 'Банк в 9');
  const restore = await user.network.fail('PATCH /reminders/:id', 'lost');
  await user.taps('Сохранить');
  await user.sees(/^Нет связи с сервером/);
  restore();
  await user.taps('Закрыть');
  await user.taps('Не сохранять');
  await user.taps('Напоминания');
  await user.types('Что напомнить', 'Склад');
  await user.taps('Создать');
  await eventually(async () => deepEqual(await stored(), ['Банк в 9', 'Склад']));
});

journey('asks before a push or the settings close a half-typed reminder', async ({ user }) => {
  const { id } = await user.api<{ id: string }>('POST', '/tasks', { title: 'Забор' });
  await user.open();
  await user.taps('Напоминания');
  await user.types('Что напомнить', 'Оплатить аренду');
  await user.tapsPush({ entityType: 'task', entityId: id });
  await user.taps('Остаться');
  await user.taps('Настройки');
  await user.taps('Открыть настройки уведомлений');
  await user.taps('Остаться');
  await user.taps('Мои');
  equal(await user.field('Что напомнить').inputValue(), 'Оплатить аренду');
  await user.tapsPush({ entityType: 'task', entityId: id });
  await user.taps('Не сохранять');
  await user.heading('Забор').waitFor();
});

journey('reminds a colleague', async ({ user }) => {
  const colleague = await user.colleague('employee', 'Пётр Сомов');
  await user.open();
  await user.taps('Напоминания');
  await user.taps('Общие');
  await user.types('Что напомнить', 'Сдать авансовый отчёт');
  await user.taps('Создать');
  await user.sees('Выберите получателей');
  await user.taps('Пётр Сомов');
  await user.taps('Создать');
  await user.sees('Сохранено', /Анна Ковалёва$/);

  await colleague.open();
  await colleague.taps('Напоминания');
  await colleague.sees('Напоминаний пока нет.');
  await colleague.taps('Общие');
  await colleague.sees('Сдать авансовый отчёт');
  await colleague.taps('Готово');
  await colleague.sees('Напоминаний пока нет.');
});

journey('finds one of many colleagues', async ({ user }) => {
  const names = Array.from({ length: 40 }, (_, index) => `Коллега ${index + 10}`);
  await Promise.all(names.map((name) => user.colleague('employee', name)));
  await user.open();
  await user.taps('Напоминания');
  await user.taps('Общие');
  await user.types('Что напомнить', 'Сдать пропуск');
  await user.taps('Ещё 28');
  await user.sees('Коллега 22');
  await user.control('Коллега 22').hover();
  await eventually(async () => {
    await user.page.mouse.wheel(0, 2000);
    equal(await user.control('Коллега 49').count(), 1);
  });
  await user.taps('Коллега 49');
  await user.taps('Создать');
  await user.sees('Сохранено');
});
