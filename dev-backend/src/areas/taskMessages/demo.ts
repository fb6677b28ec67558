import type { Demo } from '../../core/demoCompany';
import { exportFile } from '../../core/exports';
import { type FileContent, storeFile } from '../../core/files';
import { daysFromNow } from '../../core/time';
import { taskMessages, tasks } from '../tasks/records';
import { picture, SCENES, speech } from './media';

type Name = Parameters<Demo['person']>[0];

type Line = {
  /** Days from today and the time. */
  at: [days: number, time: string];
  by: Name;
  text?: string;
  /** The text of an earlier line. */
  answers?: string;
  files?: FileContent[];
  voice?: { file: FileContent; seconds: number };
  edited?: true;
};

const anna = 'Анна Соколова';
const olga = 'Ольга Миронова';
const dmitry = 'Дмитрий Волков';
const sergey = 'Сергей Кузнецов';
const ekaterina = 'Екатерина Новикова';
const pavel = 'Павел Тихонов';
const ruslan = 'Руслан Ахметов';
const victoria = 'Виктория Орлова';

const SLOPES = [
  ['Скат со стороны въезда', 58],
  ['Скат со стороны сада', 58],
  ['Скат над верандой', 34],
  ['Скат над гаражом', 28],
  ['Скат над крыльцом', 24],
  ['Слуховое окно', 10],
] as const;

/** For one square metre, by the two coverings. */
const MATERIALS = [
  ['Покрытие, м²', 1.12, 1.08],
  ['Подкладочный ковёр, м²', 0, 1.15],
  ['Плёнка гидроизоляционная, м²', 1.15, 1.15],
  ['Контробрешётка 50×50, м', 1.9, 1.9],
  ['Обрешётка 30×100, м', 3.4, 0],
  ['Плита ОСП 12 мм, м²', 0, 1.05],
  ['Саморезы кровельные, шт.', 8, 0],
  ['Кляммеры, шт.', 0, 7],
  ['Гвозди ершёные, шт.', 22, 30],
  ['Планка конька, м', 0.11, 0.11],
  ['Планка карнизная, м', 0.14, 0.14],
  ['Снегозадержатели, м', 0.12, 0.12],
] as const;

const VARIANTS = ['Металлочерепица', 'Фальц'];

const materialsFor = (area: number) => ({
  columns: ['Материал', ...VARIANTS],
  rows: MATERIALS.map(([name, ...rates]) => [name, ...rates.map((rate) => Math.ceil(rate * area))]),
});

const estimate = () =>
  exportFile('pdf', 'Смета_кровля_v2', {
    title: 'Смета на кровлю: дом в Нагорном',
    blocks: [
      { text: 'Два варианта покрытия, цены с доставкой. Ниже расход материалов по скатам.' },
      {
        columns: ['Работы и материалы', ...VARIANTS],
        rows: [
          ['Покрытие, 212 м²', 318000, 487600],
          ['Доборные элементы', 64200, 71900],
          ['Монтаж', 296800, 333500],
          ['Всего', 679000, 893000],
        ],
      },
      ...SLOPES.flatMap(([slope, area]) => [
        { heading: `${slope}, ${area} м²` },
        materialsFor(area),
      ]),
    ],
  });

const order = () =>
  exportFile('xlsx', 'Заявка поставщику', {
    title: 'Заявка поставщику',
    blocks: [materialsFor(212)],
  });

const measurements = (): FileContent => ({
  name: 'Замеры кровли.txt',
  type: 'text/plain; charset=utf-8',
  bytes: Buffer.from(
    [
      'Дом в Нагорном, замеры с крыши',
      '',
      ...SLOPES.map(([slope, area]) => `${slope}: ${area} м²`),
      '',
      'Всего 212 м². Труба 640 на 380, от конька 1,2 м.',
      'Ендова над крыльцом короче, чем в проекте, на 15 см.',
    ].join('\n'),
  ),
});

const ROOF: Line[] = [
  { at: [-2, '09:12'], by: anna, text: 'Катя, доброе утро! Ковалёвы снова спрашивают про фальц.' },
  {
    at: [-2, '09:20'],
    by: ekaterina,
    text: 'Доброе! Запросила цену у двух поставщиков. Вот какой оттенок они хотят: https://ral-colors.ru/ral-7024',
  },
  { at: [-2, '11:47'], by: sergey, files: [picture('Дом со стороны въезда.png', SCENES.house)] },
  {
    at: [-2, '11:49'],
    by: sergey,
    text: 'Стропила закрыты плёнкой, неделя под открытым небом не страшна. Дальше каждая неделя — это риск: плёнка держит ультрафиолет месяц, а мы её натянули пятнадцатого. Если выберут фальц, обрешётку придётся делать сплошной, это ещё два дня и 40 листов ОСП.',
  },
  { at: [-2, '11:52'], by: sergey, files: [measurements()] },
  { at: [-1, '10:05'], by: ekaterina, files: [estimate(), order()] },
  {
    at: [-1, '10:31'],
    by: anna,
    text: 'Посмотрела. Монтаж фальца почему дороже на 36 700 ₽?',
    edited: true,
  },
  {
    at: [-1, '10:40'],
    by: ekaterina,
    answers: 'Посмотрела. Монтаж фальца почему дороже на 36 700 ₽?',
    text: 'Это сплошная обрешётка, о ней писал Сергей.',
  },
  { at: [-1, '16:22'], by: sergey, voice: { file: speech('voice-1.wav', 6), seconds: 6 } },
];

const BLOCKS: Line[] = [
  {
    at: [-1, '15:10'],
    by: sergey,
    text: 'Завтра принимаем газобетон. Считай поддоны и смотри углы.',
  },
  {
    at: [-1, '15:34'],
    by: pavel,
    text: 'В прошлый раз было так, два поддона с боем. Проверю каждый.',
  },
  {
    at: [-1, '15:35'],
    by: pavel,
    files: [
      picture('Поддон 1.png', SCENES.blocks),
      picture('Поддон 2.png', (x, y) => SCENES.blocks(x + 90, y)),
      picture('Поддон 3.png', (x, y) => SCENES.blocks(x + 160, Math.min(479, y + 40))),
    ],
  },
];

const TILES: Line[] = [
  { at: [-1, '18:02'], by: dmitry, files: [picture('Плитка у входа.png', SCENES.tiles)] },
  { at: [-1, '18:20'], by: ruslan, text: 'Вижу. Обе под замену, запас на складе есть.' },
];

const REMARKS = [
  'Стык ламината у окна',
  'Розетка за стойкой без рамки',
  'Стеклянная дверь задевает порог',
  'Подсветка макета мигает',
  'Плинтус в переговорной отошёл',
  'Царапина на столешнице',
  'Скрипит вторая ступень подиума',
  'Швы плитки в санузле разного тона',
  'Нет заглушек на петлях шкафа',
  'Светильник над входом криво',
  'Доводчик хлопает',
  'Пятно на стене после вывески',
];
const QUESTIONS = ['Кто возьмёт?', 'Успеем до четверга?', 'Это по гарантии?'];
const ANSWERS = ['Беру, посмотрю до обеда', 'Вечером буду на объекте, гляну', 'Отправлю бригаду'];
const FOUND = [
  'Посмотрел: на месте за час сделаем',
  'Нужна деталь, заказал, привезут завтра',
  'Там усадка, подтянули и проверили дважды',
];
const WISHES = [
  'Снимите, пожалуйста, до и после: для акта',
  'Цвет сверяйте по образцу, он у меня',
  'Поняла, внесла в список',
];
const DONE = ['Готово', 'Сделали, можно принимать', 'Закрыли сегодня'];

const pick = (from: readonly string[], index: number) => from[index % from.length] ?? '';

/** Remark after remark, six lines each, until the chat is `length` long. */
function acceptance(length: number): Line[] {
  const perDay = 24;
  return Array.from({ length }, (_, index) => {
    const point = Math.floor(index / 6);
    const [by, text] = (
      [
        [dmitry, `Пункт ${point + 1}. ${pick(REMARKS, point)}. ${pick(QUESTIONS, point)}`],
        [sergey, pick(ANSWERS, point)],
        [sergey, pick(FOUND, point + 1)],
        [victoria, pick(WISHES, point)],
        [sergey, pick(DONE, point)],
        [dmitry, `Пункт ${point + 1} снимаю с контроля`],
      ] as const
    )[index % 6] ?? [dmitry, ''];
    const fromLastDay = Math.floor(length / perDay) - Math.floor(index / perDay);
    const minutes = 8 * 60 + 15 + (index % perDay) * 23;
    const time = `${Math.floor(minutes / 60)}:${minutes % 60}`;
    return { at: [-1 - fromLastDay, time], by, text };
  });
}

/** Above what the tasks' own seeds have said last. */
export function seedDemoChats(demo: Demo) {
  const messages = taskMessages.of(demo.company);
  const LONG = 'Устранить замечания по акту приёмки';
  const chats: [title: string, lines: (known: number) => Line[]][] = [
    ['Согласовать смету на кровлю с заказчиком', () => ROOF],
    ['Принять газобетон и проверить паспорта партии', () => BLOCKS],
    ['Заменить плитку у входа: две плитки со сколами', () => TILES],
    [LONG, (known) => acceptance(200 - known)],
  ];
  for (const [title, linesAbove] of chats) {
    const task = tasks.of(demo.company).find('title', title);
    if (!task) throw new Error(`The demo has no task "${title}"`);
    const readers = [...task.participants.map(({ userId }) => userId)];
    readers.push(demo.person(anna).id, demo.person(olga).id);
    const idOf = new Map<string, string>();
    for (const line of linesAbove(messages.where('taskId', task.id).length)) {
      const user = demo.person(line.by);
      const me = { company: demo.company, user };
      const keep = (file: FileContent) =>
        storeFile(me, file, { entityType: 'task', entityId: task.id }).id;
      const createdAt = daysFromNow(...line.at);
      const { id } = messages.insert({
        taskId: task.id,
        userId: user.id,
        body: line.text ?? '',
        editedAt: line.edited ? createdAt : null,
        replyToMessageId: idOf.get(line.answers ?? '') ?? null,
        readBy: [...new Set(readers)]
          .filter((userId) => userId !== user.id)
          .map((userId) => ({ userId, readAt: createdAt })),
        payload: {
          attachments: [
            ...(line.files ?? []).map((file) => ({
              kind: file.type.startsWith('image/') ? 'image' : 'file',
              fileKey: keep(file),
            })),
            ...(line.voice
              ? [
                  {
                    kind: 'voice',
                    fileKey: keep(line.voice.file),
                    durationMs: line.voice.seconds * 1000,
                  },
                ]
              : []),
          ],
        },
        createdAt,
      });
      if (line.text) idOf.set(line.text, id);
    }
  }
}
