import { equal, ok } from 'node:assert/strict';
import { journey } from '../journey.ts';
import { eventually, type User } from '../user.ts';

/** The company that a newcomer sees, with what its people have sent each other. */
async function opensDemo(user: User) {
  await user.open('/', { signedIn: false });
  await user.types('Эл. почта', 'anna@stroydom.ru');
  await user.types('Пароль', 'demo1234');
  await user.taps('Войти');
}

async function saves(user: User) {
  return (await user.downloads(user.control('Поделиться').last())).name;
}

journey('opens whatever was attached to a task', async ({ user }) => {
  await opensDemo(user);
  await user.taps('Задачи');
  await user.taps('Список задач');
  await user.taps(/^Согласовать смету на кровлю/);

  await user.taps('Смета_кровля_v2.pdf');
  const pages = user.front.frameLocator('iframe').locator('canvas');
  await eventually(async () => ok((await pages.count()) >= 3));
  await user.front.getByLabel('Загрузка страниц').waitFor({ state: 'hidden' });
  await user.takesPicture('file-pdf');
  await user.taps('Закрыть');

  await user.taps('Дом со стороны въезда.png');
  await eventually(async () => {
    const picture = user.front.locator('img');
    ok(await picture.evaluate((image: HTMLImageElement) => image.naturalWidth > 0));
  });
  await user.taps('Закрыть');

  await user.taps('Замеры кровли.txt');
  await user.sees(/Скат над верандой: 34 м²/);
  await user.taps('Закрыть');

  await user.taps('Заявка поставщику.xlsx');
  await user.sees(/Встроенный предпросмотр этого типа файла недоступен/);
  equal(await saves(user), 'Заявка поставщику.xlsx');
});
