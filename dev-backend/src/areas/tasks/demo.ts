import type { TaskPriority, TaskStatus } from '@/api/tasksApi';
import type { Demo } from '../../core/demoCompany';
import type { Table } from '../../core/store';
import { daysFromNow } from '../../core/time';
import type { Task, TaskMessage } from './records';

type Name = Parameters<Demo['person']>[0];
type ProjectName = Parameters<Demo['project']>[0];

type Seed = {
  title: string;
  about?: string;
  by: Name;
  to: Name | Name[];
  watched?: Name;
  priority?: TaskPriority;
  status?: TaskStatus;
  /** In days from today. */
  due?: number;
  at?: string;
  /** Hours since somebody did something about it. */
  quietFor: number;
  ai?: true;
  talk?: [Name, string][];
  /** The last message waits for its readers. */
  unread?: true;
  /** How it ended, when that was told. */
  reason?: string;
  rework?: number;
};

const HOUR = 3_600_000;

const anna = 'Анна Соколова';
const olga = 'Ольга Миронова';
const dmitry = 'Дмитрий Волков';
const sergey = 'Сергей Кузнецов';
const marina = 'Марина Белова';
const igor = 'Игорь Лебедев';
const ekaterina = 'Екатерина Новикова';
const alexey = 'Алексей Громов';
const pavel = 'Павел Тихонов';
const ruslan = 'Руслан Ахметов';
const nikolay = 'Николай Зайцев';
const victoria = 'Виктория Орлова';

const TASKS: Partial<Record<ProjectName, Seed[]>> & { none: Seed[] } = {
  'Дом в Нагорном': [
    {
      title: 'Согласовать смету на кровлю с заказчиком',
      about: 'Ковалёвы просят заменить металлочерепицу на фальц. Нужны обе цены и срок поставки.',
      by: anna,
      to: [ekaterina, sergey],
      watched: igor,
      priority: 'high',
      status: 'in_progress',
      due: 1,
      at: '18:00',
      quietFor: 0.4,
      talk: [
        [ekaterina, 'Фальц выходит на 214 000 ₽ дороже, но поставка быстрее на неделю.'],
        [anna, 'Покажем заказчику оба варианта, пусть выбирает.'],
        [ekaterina, 'Отправила новую версию, посмотрите второй раздел'],
      ],
      unread: true,
    },
    {
      title: 'Принять газобетон и проверить паспорта партии',
      by: sergey,
      to: pavel,
      priority: 'urgent',
      status: 'in_progress',
      due: 0,
      at: '16:00',
      quietFor: 1.5,
      talk: [
        [pavel, 'Машина будет к 14:00, кран заказан'],
        [sergey, 'Паспорта сфотографируй и приложи сюда'],
      ],
      unread: true,
    },
    {
      title: 'Вызвать геодезиста на вынос осей гаража',
      by: sergey,
      to: alexey,
      due: -2,
      at: '12:00',
      status: 'new',
      priority: 'high',
      quietFor: 50,
      talk: [[alexey, 'Геодезист заболел, ищу замену на эту неделю']],
    },
    {
      title: 'Закрыть декаду: журнал работ и фотоотчёт',
      about: 'Журнал, фото по этажам, объёмы за десять дней.',
      by: anna,
      to: sergey,
      watched: igor,
      due: 3,
      quietFor: 7,
    },
    {
      title: 'Утеплить вводы воды и канализации до заморозков',
      by: sergey,
      to: ruslan,
      status: 'waiting',
      due: 12,
      quietFor: 28,
      talk: [[ruslan, 'Жду трубу 110 со склада']],
    },
    {
      title: 'Залить плиту перекрытия первого этажа',
      by: anna,
      to: sergey,
      watched: igor,
      priority: 'high',
      status: 'done',
      due: -9,
      quietFor: 230,
      talk: [[sergey, 'Залили, уход за бетоном до пятницы']],
    },
    {
      title: 'Получить разрешение на подключение газа',
      by: anna,
      to: alexey,
      status: 'failed',
      due: -20,
      quietFor: 410,
      reason: 'Райгаз вернул пакет: нужен новый проект наружной части.',
      rework: 1,
    },
  ],
  'Ремонт кофейни «Зерно»': [
    {
      title: 'Заменить плитку у входа: две плитки со сколами',
      by: dmitry,
      to: ruslan,
      priority: 'urgent',
      status: 'in_progress',
      due: -1,
      at: '21:00',
      quietFor: 3,
      talk: [
        [dmitry, 'Полина заметила сколы, открытие через две недели'],
        [ruslan, 'Плитку привезут сегодня ночью, утром положу'],
      ],
      unread: true,
    },
    {
      title: 'Подобрать светильники над барной стойкой',
      about: 'Тёплый свет 2700 K, чёрный корпус, бюджет до 48 000 ₽.',
      by: dmitry,
      to: victoria,
      due: 5,
      quietFor: 26,
    },
    {
      title: 'Согласовать ночной график с управляющей компанией',
      by: dmitry,
      to: marina,
      status: 'done',
      due: -14,
      quietFor: 350,
    },
    {
      title: 'Выставить счёт на второй этап',
      by: dmitry,
      to: olga,
      priority: 'high',
      due: 2,
      quietFor: 5,
      talk: [[olga, 'Акт подписан с обеих сторон? Без него не выставлю']],
      unread: true,
    },
    {
      title: 'Сдать вентиляцию кухни с замерами',
      by: dmitry,
      to: alexey,
      due: 9,
      quietFor: 74,
    },
    {
      title: 'Покрасить колонны в зале второй раз',
      by: dmitry,
      to: ruslan,
      status: 'done',
      due: -3,
      quietFor: 80,
      rework: 2,
    },
  ],
  'Клиника на Варшавском шоссе': [
    {
      title: 'Получить у клиники план размещения оборудования рентген-кабинета',
      about: 'Без него не можем считать баритовую штукатурку. Крылова обещала к среде.',
      by: anna,
      to: alexey,
      priority: 'urgent',
      status: 'waiting',
      due: -4,
      quietFor: 22,
      talk: [[alexey, 'Звонил дважды, план ещё у поставщика аппарата']],
    },
    {
      title: 'Заказать двери с доводчиками в шесть кабинетов',
      by: sergey,
      to: pavel,
      status: 'in_progress',
      due: 6,
      quietFor: 9,
      talk: [[pavel, 'Поставщик дал скидку 7 %, счёт у Ольги']],
    },
    {
      title: 'Проверить уклоны стяжки в процедурной',
      by: sergey,
      to: ruslan,
      due: 2,
      quietFor: 31,
    },
    {
      title: 'Подписать допсоглашение на слаботочные сети',
      by: anna,
      to: [dmitry, olga],
      priority: 'high',
      status: 'in_progress',
      due: 4,
      quietFor: 12,
    },
    {
      title: 'Разобрать старые перегородки третьего этажа',
      by: anna,
      to: [sergey, ruslan],
      status: 'done',
      due: -25,
      quietFor: 620,
    },
    {
      title: 'Вывезти строительный мусор: четыре контейнера',
      by: sergey,
      to: nikolay,
      due: 1,
      at: '09:00',
      quietFor: 18,
    },
  ],
  'Шоурум «Северный квартал»': [
    {
      title: 'Устранить замечания по акту приёмки',
      about: 'Семь пунктов: стык ламината, две розетки, стеклянная дверь, подсветка макета.',
      by: dmitry,
      to: [sergey, victoria],
      priority: 'urgent',
      status: 'in_progress',
      due: -5,
      quietFor: 2,
      talk: [
        [sergey, 'Пять из семи закрыли вчера'],
        [dmitry, 'Савельев приедет завтра в 11, успеваем?'],
      ],
      unread: true,
    },
    {
      title: 'Забрать гарантийные талоны на мебель',
      by: dmitry,
      to: nikolay,
      due: 7,
      quietFor: 96,
    },
    {
      title: 'Сфотографировать объект для портфолио',
      by: anna,
      to: victoria,
      priority: 'low',
      due: 16,
      quietFor: 120,
    },
    {
      title: 'Смонтировать стеклянные перегородки',
      by: dmitry,
      to: sergey,
      status: 'done',
      due: -12,
      quietFor: 300,
    },
  ],
  'Фасад склада в Химках': [
    {
      title: 'Дождаться согласования цвета фасада с администрацией',
      by: anna,
      to: alexey,
      status: 'waiting',
      due: 21,
      quietFor: 140,
    },
    {
      title: 'Пересчитать леса под новую высоту парапета',
      by: anna,
      to: ekaterina,
      priority: 'low',
      quietFor: 210,
    },
  ],
  'Баня в Подрезково': [
    {
      title: 'Проверить печь и дымоход по гарантии',
      by: sergey,
      to: ruslan,
      due: 10,
      quietFor: 64,
    },
    {
      title: 'Передать заказчику инструкцию по уходу за деревом',
      by: anna,
      to: marina,
      status: 'done',
      due: -40,
      quietFor: 970,
    },
  ],
  none: [
    {
      title: 'Сверить взаиморасчёты с «ТеплоСнаб» за квартал',
      by: anna,
      to: olga,
      priority: 'high',
      status: 'in_progress',
      due: 2,
      quietFor: 4,
      talk: [[olga, 'Расхождение 12 400 ₽, запросила акт сверки']],
    },
    {
      title: 'Продлить полис на «Газель» до конца недели',
      by: marina,
      to: nikolay,
      priority: 'urgent',
      due: 1,
      quietFor: 6,
    },
    {
      title: 'Провести инструктаж по работе на высоте',
      about: 'Группа до восьми человек, журнал подписать в тот же день.',
      by: anna,
      to: [sergey, alexey],
      due: 8,
      quietFor: 45,
    },
    {
      title: 'Ответить на отзыв о ремонте на Планерной',
      about: 'Клиент доволен, но просит подсказать по уходу за паркетом.',
      by: anna,
      to: dmitry,
      priority: 'low',
      due: 3,
      quietFor: 20,
      ai: true,
    },
    {
      title: 'Напомнить клинике о платеже по третьему этапу',
      about: 'Срок оплаты прошёл позавчера, сумма 640 000 ₽.',
      by: anna,
      to: olga,
      priority: 'high',
      due: 0,
      at: '19:00',
      quietFor: 8,
      ai: true,
    },
    {
      title: 'Проверить остаток утеплителя: может не хватить на неделю',
      by: anna,
      to: pavel,
      due: 2,
      quietFor: 16,
      ai: true,
    },
    {
      title: 'Обновить прайс на отделочные работы',
      by: dmitry,
      to: ekaterina,
      status: 'in_progress',
      due: 11,
      quietFor: 53,
    },
    {
      title: 'Заказать спецодежду новым сотрудникам',
      by: marina,
      to: pavel,
      status: 'done',
      due: -7,
      quietFor: 170,
    },
    {
      title: 'Найти второго электрика на постоянную работу',
      by: anna,
      to: marina,
      status: 'new',
      due: -11,
      quietFor: 260,
      talk: [[marina, 'Три отклика, собеседования в четверг']],
    },
    {
      title: 'Подготовить документы для тендера на школу',
      by: anna,
      to: [dmitry, ekaterina],
      status: 'failed',
      priority: 'high',
      due: -30,
      quietFor: 700,
      reason: 'Не успели получить банковскую гарантию.',
    },
    {
      title: 'Сдать отчётность в СФР',
      by: anna,
      to: olga,
      status: 'done',
      due: -18,
      quietFor: 440,
    },
    {
      title: 'Поверить лазерный нивелир и два дальномера',
      by: alexey,
      to: nikolay,
      priority: 'low',
      due: 25,
      quietFor: 190,
    },
    {
      title: 'Собрать заявки на инструмент',
      by: pavel,
      to: [sergey, ruslan, alexey],
      due: 4,
      quietFor: 37,
    },
    {
      title: 'Записать ролик о стройке дома для сайта',
      by: dmitry,
      to: victoria,
      priority: 'low',
      quietFor: 330,
    },
  ],
};

export function seedDemoTasks(demo: Demo, tasks: Table<Task>, messages: Table<TaskMessage>) {
  const id = (name: Name) => demo.person(name).id;

  for (const [project, seeds] of Object.entries(TASKS)) {
    for (const seed of seeds) {
      const { status = 'new', priority = 'normal', due, reason, rework } = seed;
      const assignees = [seed.to].flat();
      const updated = Date.now() - seed.quietFor * HOUR;
      const updatedAt = new Date(updated).toISOString();
      const deadlineAt = due === undefined ? null : daysFromNow(due, seed.at ?? '18:00');
      const closed = status === 'done' || status === 'failed';
      const overdueByDeadline = deadlineAt !== null && updatedAt > deadlineAt;

      const task = tasks.insert({
        title: seed.title,
        description: seed.about ?? null,
        status,
        priority,
        deadlineAt,
        projectId: project === 'none' ? null : demo.project(project as ProjectName).id,
        counterpartyId: null,
        documentId: null,
        operationId: null,
        source: seed.ai ? 'ai' : null,
        participants: [
          { userId: id(seed.by), role: 'creator' },
          ...assignees.map((name) => ({ userId: id(name), role: 'assignee' as const })),
          ...(seed.watched ? [{ userId: id(seed.watched), role: 'observer' as const }] : []),
        ],
        evaluations: closed
          ? assignees.map((name) => ({
              id: `${name} ${seed.title}`,
              eventType: `task_${status}`,
              subjectUserId: id(name),
              createdAt: updatedAt,
              payload: {
                status,
                prevStatus: 'in_progress',
                overdueByDeadline,
                ...(deadlineAt ? { deadlineAt } : {}),
                ...(reason ? { reason } : {}),
                ...(rework ? { reworkCount: rework } : {}),
              },
            }))
          : [],
        createdAt: new Date(updated - 72 * HOUR).toISOString(),
        updatedAt,
      });

      const talk = seed.talk ?? [];
      // Administrators see every chat: theirs would all be unread otherwise.
      const readers = new Set<Name>([seed.by, ...assignees, anna, olga]);
      talk.forEach(([author, body], index) => {
        const last = index === talk.length - 1;
        const createdAt = new Date(updated - (talk.length - 1 - index) * 0.2 * HOUR).toISOString();
        messages.insert({
          taskId: task.id,
          userId: id(author),
          body,
          editedAt: null,
          replyToMessageId: null,
          readBy:
            last && seed.unread
              ? []
              : [...readers]
                  .filter((name) => name !== author)
                  .map((name) => ({ userId: id(name), readAt: createdAt })),
          payload: {},
          createdAt,
        });
      });
    }
  }
}
