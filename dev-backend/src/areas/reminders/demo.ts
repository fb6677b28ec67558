import type { Demo } from '../../core/demoCompany';
import { daysFromNow, localDay } from '../../core/time';
import { type CommonContent, remindSeveral } from './common';
import { clockIn, reminders, whenOf } from './records';

const HOUR = 3_600_000;
const ZONE = 'Europe/Moscow';

const contentAt = (text: string, days: number, time: string): CommonContent => ({
  text,
  channel: 'in_app',
  ...whenOf({ localDate: localDay(daysFromNow(days)), localTime: `${time}:00`, timezone: ZONE }),
});

export function seedReminders({ company, person }: Demo) {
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
  const idsOf = (...names: Parameters<typeof person>[0][]) => names.map((name) => person(name).id);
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
}
