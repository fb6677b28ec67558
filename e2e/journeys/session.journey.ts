import { journey } from '../journey.ts';

journey('starts where a member of the company may work', async (owner) => {
  const both = { read: true, write: true };
  const foreman = await owner.colleague('employee', 'Сергей Кузнецов', { tasks: both });
  await Promise.all([owner.open(), foreman.open()]);
  await owner.sees('Дашборд', 'Деньги', 'Задачи');
  await owner.takesPicture('start');
  await foreman.sees('Задачи');
  await foreman.seesNo('Деньги');
});
