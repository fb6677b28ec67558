import type { Demo } from '../../core/demoCompany';
import { daysFromNow, localDay } from '../../core/time';
import { legalEntities } from '../companies';
import { type Counterparty, counterparties } from '../counterparties';
import {
  accounts,
  cashLocations,
  cashShifts,
  items,
  type MoneyAccount,
  type MoneyOperation,
  operations,
  plans,
} from './records';

const ACCOUNTS = {
  'Расчётный счёт': { type: 'bank', of: 'ООО «СтройДом»' },
  'Корпоративная карта': { type: 'bank', of: 'ООО «СтройДом»' },
  'Касса офиса': { type: 'cash', of: 'ООО «СтройДом»' },
  'Счёт ИП': { type: 'bank', of: 'ИП Соколова А. В.' },
} as const satisfies Record<string, { type: MoneyAccount['type']; of: string }>;
type AccountName = keyof typeof ACCOUNTS;

const INCOME = [
  'Аванс заказчика',
  'Оплата по договору',
  'Дополнительные работы',
  'Проектирование и сметы',
  'Гарантийное обслуживание',
  'Продажа остатков материалов',
  'Возврат от поставщика',
  'Взнос учредителя',
] as const;

const EXPENSE = [
  'Материалы',
  'Субподряд',
  'Зарплата',
  'Налоги и взносы',
  'Аренда офиса',
  'Аренда техники',
  'Доставка и разгрузка',
  'Инструмент и оснастка',
  'Топливо',
  'Лизинг автомобиля',
  'Реклама',
  'Связь и интернет',
  'Вывоз мусора',
  'Спецодежда и охрана труда',
  'Хозяйственные расходы',
  'Банковские комиссии',
  'Обучение сотрудников',
] as const;

type ItemName = (typeof INCOME)[number] | (typeof EXPENSE)[number];
const MADE_BY_AI: readonly ItemName[] = ['Вывоз мусора', 'Гарантийное обслуживание'];

const PARTIES = {
  'ООО «Деловой двор»': '7716093154',
  'ООО «Техника в аренду»': '5024186670',
  'ИП Дроздов К. П.': '502911846203',
  'ООО «Чистая площадка»': '7728305519',
  'АО «Лизинг-Авто»': '7709431786',
  'ООО «Связь-Регион»': '7713560248',
  'УФК по г. Москве': '7727406020',
} satisfies Record<string, string>;

type PartyName = keyof typeof PARTIES | Parameters<Demo['counterparty']>[0];
type ProjectName = Parameters<Demo['project']>[0];

type Entry = {
  account?: AccountName;
  item: ItemName;
  amount: number;
  party?: PartyName;
  project?: ProjectName;
  text: string;
  isAi?: boolean;
};

/** Who works with one of the legal entities only; the others work with both. */
const BOUND: Record<string, readonly PartyName[]> = {
  'ООО «СтройДом»': [
    'ООО «Северный квартал»',
    'Клиника «Здоровая семья»',
    'ООО «ЭлектроМонтаж Плюс»',
    'ООО «Деловой двор»',
    'ООО «Техника в аренду»',
    'ИП Дроздов К. П.',
    'ООО «Чистая площадка»',
    'АО «Лизинг-Авто»',
    'ООО «Связь-Регион»',
  ],
  'ИП Соколова А. В.': ['Кофейня «Зерно»', 'Бюро «Линия»'],
};

/** What comes back every month: day, entry, and by how much the sum varies. */
const MONTHLY: readonly (readonly [number, Entry, number])[] = [
  [
    1,
    { item: 'Аренда офиса', amount: 96_000, party: 'ООО «Деловой двор»', text: 'Аренда офиса 214' },
    0,
  ],
  [
    2,
    {
      account: 'Корпоративная карта',
      item: 'Взнос учредителя',
      amount: 90_000,
      text: 'Пополнение карты',
    },
    0,
  ],
  [
    3,
    {
      item: 'Связь и интернет',
      amount: 7_450,
      party: 'ООО «Связь-Регион»',
      text: 'Интернет и телефония',
    },
    900,
  ],
  [5, { item: 'Зарплата', amount: 412_000, text: 'Зарплата за вторую половину месяца' }, 38_000],
  [
    7,
    {
      account: 'Корпоративная карта',
      item: 'Топливо',
      amount: 8_900,
      text: 'Заправка «Газели», 170 л',
    },
    2_400,
  ],
  [
    9,
    {
      account: 'Касса офиса',
      item: 'Хозяйственные расходы',
      amount: 3_870,
      text: 'Вода, бумага, картридж',
    },
    1_600,
  ],
  [
    11,
    {
      account: 'Корпоративная карта',
      item: 'Реклама',
      amount: 45_000,
      text: 'Объявления о ремонте под ключ',
    },
    12_000,
  ],
  [
    13,
    {
      account: 'Счёт ИП',
      item: 'Налоги и взносы',
      amount: 14_600,
      party: 'УФК по г. Москве',
      text: 'Налог по упрощённой системе',
    },
    5_200,
  ],
  [
    15,
    {
      item: 'Лизинг автомобиля',
      amount: 58_300,
      party: 'АО «Лизинг-Авто»',
      text: 'Платёж по договору ЛА-2041',
    },
    0,
  ],
  [
    17,
    {
      item: 'Вывоз мусора',
      amount: 18_500,
      party: 'ООО «Чистая площадка»',
      text: 'Два контейнера по 8 м³',
      isAi: true,
    },
    3_500,
  ],
  [20, { item: 'Зарплата', amount: 365_000, text: 'Аванс сотрудникам' }, 12_000],
  [
    23,
    {
      account: 'Касса офиса',
      item: 'Дополнительные работы',
      amount: 24_500,
      party: 'Семья Ковалёвых',
      text: 'Перенос розеток и выключателей',
    },
    8_000,
  ],
  [
    24,
    {
      account: 'Корпоративная карта',
      item: 'Топливо',
      amount: 7_600,
      text: 'Дизель для генератора',
    },
    2_100,
  ],
  [
    25,
    {
      item: 'Гарантийное обслуживание',
      amount: 64_000,
      party: 'Клиника «Здоровая семья»',
      text: 'Обслуживание вентиляции по графику',
      isAi: true,
    },
    9_000,
  ],
  [
    28,
    {
      item: 'Налоги и взносы',
      amount: 248_000,
      party: 'УФК по г. Москве',
      text: 'Единый налоговый платёж',
    },
    21_000,
  ],
  [28, { item: 'Банковские комиссии', amount: 2_990, text: 'Обслуживание счёта и платежи' }, 600],
];

/** What the building sites buy, in turn. */
const PURCHASES: readonly Entry[] = [
  {
    item: 'Материалы',
    amount: 187_400,
    party: 'База «Кирпич и блок»',
    project: 'Дом в Нагорном',
    text: 'Газобетон D500, 28 м³',
  },
  {
    item: 'Доставка и разгрузка',
    amount: 14_500,
    party: 'ИП Дроздов К. П.',
    project: 'Дом в Нагорном',
    text: 'Манипулятор, два рейса',
  },
  {
    item: 'Материалы',
    amount: 96_400,
    party: 'ООО «ТеплоСнаб»',
    project: 'Клиника на Варшавском шоссе',
    text: 'Минеральная вата, 64 упаковки',
    isAi: true,
  },
  {
    account: 'Счёт ИП',
    item: 'Материалы',
    amount: 41_800,
    party: 'База «Кирпич и блок»',
    project: 'Ремонт кофейни «Зерно»',
    text: 'Плитка и затирка для кухни',
  },
  {
    item: 'Субподряд',
    amount: 236_000,
    party: 'ООО «ЭлектроМонтаж Плюс»',
    project: 'Клиника на Варшавском шоссе',
    text: 'Электрика, акт за месяц',
  },
  {
    item: 'Аренда техники',
    amount: 52_000,
    party: 'ООО «Техника в аренду»',
    project: 'Дом в Нагорном',
    text: 'Экскаватор-погрузчик, 4 смены',
  },
  {
    item: 'Материалы',
    amount: 128_700,
    party: 'ООО «ТеплоСнаб»',
    project: 'Шоурум «Северный квартал»',
    text: 'Гипсокартон и профиль',
  },
  {
    account: 'Касса офиса',
    item: 'Инструмент и оснастка',
    amount: 6_240,
    project: 'Шоурум «Северный квартал»',
    text: 'Диски, буры, крепёж',
  },
  {
    item: 'Материалы',
    amount: 214_300,
    party: 'База «Кирпич и блок»',
    project: 'Дом в Нагорном',
    text: 'Кирпич облицовочный, 9 поддонов',
  },
  {
    account: 'Счёт ИП',
    item: 'Субподряд',
    amount: 68_000,
    party: 'Бюро «Линия»',
    project: 'Ремонт кофейни «Зерно»',
    text: 'Рабочие чертежи и авторский надзор',
  },
  {
    item: 'Материалы',
    amount: 73_900,
    party: 'ООО «ТеплоСнаб»',
    project: 'Клиника на Варшавском шоссе',
    text: 'Трубы и фитинги для отопления',
    isAi: true,
  },
  {
    account: 'Корпоративная карта',
    item: 'Спецодежда и охрана труда',
    amount: 21_350,
    text: 'Каски, перчатки, страховочные привязи',
  },
  {
    item: 'Материалы',
    amount: 156_200,
    party: 'База «Кирпич и блок»',
    project: 'Клиника на Варшавском шоссе',
    text: 'Блоки перегородочные и клей',
  },
];
const PURCHASES_EACH_MONTH = 7;

/** Payments of the customers by how many days ago they came. */
const PAYMENTS: readonly (readonly [number, Entry])[] = [
  [364, { item: 'Взнос учредителя', amount: 3_600_000, text: 'На оборотные средства' }],
  [
    364,
    {
      account: 'Касса офиса',
      item: 'Взнос учредителя',
      amount: 30_000,
      text: 'Размен в кассу',
    },
  ],
  [
    351,
    {
      account: 'Счёт ИП',
      item: 'Аванс заказчика',
      amount: 645_000,
      party: 'Семья Ковалёвых',
      project: 'Баня в Подрезково',
      text: 'Аванс 50 % по договору 14',
    },
  ],
  [
    338,
    {
      item: 'Аванс заказчика',
      amount: 4_455_000,
      party: 'Семья Ковалёвых',
      project: 'Дом в Нагорном',
      text: 'Аванс 30 % по договору 17',
    },
  ],
  [
    302,
    {
      item: 'Проектирование и сметы',
      amount: 185_000,
      party: 'ООО «Северный квартал»',
      text: 'Смета и визуализация шоурума',
    },
  ],
  [
    287,
    {
      account: 'Счёт ИП',
      item: 'Оплата по договору',
      amount: 387_000,
      party: 'Семья Ковалёвых',
      project: 'Баня в Подрезково',
      text: 'Сруб и кровля приняты',
    },
  ],
  [
    264,
    {
      item: 'Аванс заказчика',
      amount: 2_376_000,
      party: 'Клиника «Здоровая семья»',
      project: 'Клиника на Варшавском шоссе',
      text: 'Аванс 30 % по договору 21',
    },
  ],
  [
    231,
    {
      item: 'Оплата по договору',
      amount: 2_970_000,
      party: 'Семья Ковалёвых',
      project: 'Дом в Нагорном',
      text: 'Фундамент и цоколь, акт 1',
    },
  ],
  [
    204,
    {
      item: 'Аванс заказчика',
      amount: 1_674_000,
      party: 'ООО «Северный квартал»',
      project: 'Шоурум «Северный квартал»',
      text: 'Аванс 40 % по договору 26',
    },
  ],
  [
    176,
    {
      item: 'Возврат от поставщика',
      amount: 38_600,
      party: 'ООО «ТеплоСнаб»',
      text: 'Возврат бракованного утеплителя',
    },
  ],
  [
    158,
    {
      item: 'Оплата по договору',
      amount: 2_227_500,
      party: 'Семья Ковалёвых',
      project: 'Дом в Нагорном',
      text: 'Стены первого этажа, акт 2',
    },
  ],
  [
    133,
    {
      item: 'Оплата по договору',
      amount: 1_980_000,
      party: 'Клиника «Здоровая семья»',
      project: 'Клиника на Варшавском шоссе',
      text: 'Демонтаж и перегородки, акт 1',
    },
  ],
  [
    109,
    {
      account: 'Касса офиса',
      item: 'Продажа остатков материалов',
      amount: 27_000,
      text: 'Доска обрезная, 1,5 м³',
    },
  ],
  [
    96,
    {
      item: 'Оплата по договору',
      amount: 1_255_500,
      party: 'ООО «Северный квартал»',
      project: 'Шоурум «Северный квартал»',
      text: 'Черновая отделка, акт 1',
    },
  ],
  [
    71,
    {
      item: 'Оплата по договору',
      amount: 2_227_500,
      party: 'Семья Ковалёвых',
      project: 'Дом в Нагорном',
      text: 'Перекрытие и второй этаж, акт 3',
    },
  ],
  [
    52,
    {
      account: 'Счёт ИП',
      item: 'Аванс заказчика',
      amount: 1_180_000,
      party: 'Кофейня «Зерно»',
      project: 'Ремонт кофейни «Зерно»',
      text: 'Аванс 50 % по договору 31',
    },
  ],
  [
    47,
    {
      account: 'Счёт ИП',
      item: 'Оплата по договору',
      amount: 258_000,
      party: 'Семья Ковалёвых',
      project: 'Баня в Подрезково',
      text: 'Окончательный расчёт',
    },
  ],
  [
    34,
    {
      item: 'Оплата по договору',
      amount: 1_584_000,
      party: 'Клиника «Здоровая семья»',
      project: 'Клиника на Варшавском шоссе',
      text: 'Инженерные сети, акт 2',
    },
  ],
  [
    12,
    {
      item: 'Оплата по договору',
      amount: 837_000,
      party: 'ООО «Северный квартал»',
      project: 'Шоурум «Северный квартал»',
      text: 'Чистовая отделка, акт 2',
    },
  ],
  [
    4,
    {
      account: 'Счёт ИП',
      item: 'Оплата по договору',
      amount: 472_000,
      party: 'Кофейня «Зерно»',
      project: 'Ремонт кофейни «Зерно»',
      text: 'Зал готов, акт 1',
    },
  ],
  [
    2,
    {
      item: 'Оплата по договору',
      amount: 1_485_000,
      party: 'Семья Ковалёвых',
      project: 'Дом в Нагорном',
      text: 'Стропила и кровля, акт 4',
    },
  ],
];

const TODAY: readonly Entry[] = [
  {
    item: 'Материалы',
    amount: 118_250,
    party: 'База «Кирпич и блок»',
    project: 'Дом в Нагорном',
    text: 'Клинкер для цоколя, 46 м²',
  },
  {
    item: 'Доставка и разгрузка',
    amount: 12_400,
    party: 'ИП Дроздов К. П.',
    project: 'Дом в Нагорном',
    text: 'Доставка клинкера',
    isAi: true,
  },
  {
    account: 'Счёт ИП',
    item: 'Материалы',
    amount: 34_780.5,
    party: 'ООО «ТеплоСнаб»',
    project: 'Ремонт кофейни «Зерно»',
    text: 'Воздуховоды для кухни',
  },
  {
    item: 'Аванс заказчика',
    amount: 386_000,
    party: 'ООО «Северный квартал»',
    project: 'Шоурум «Северный квартал»',
    text: 'Аванс за мебель ресепшена',
  },
];
const TODAY_IN_SHIFT: readonly Entry[] = [
  {
    account: 'Касса офиса',
    item: 'Хозяйственные расходы',
    amount: 2_315.4,
    text: 'Вода и кофе в офис',
  },
  {
    account: 'Касса офиса',
    item: 'Дополнительные работы',
    amount: 18_500,
    party: 'Семья Ковалёвых',
    project: 'Дом в Нагорном',
    text: 'Установка уличного крана',
  },
];

/** The same figures at every start. */
function* chances() {
  let state = 20_260_514;
  while (true) {
    state = (state * 48_271) % 2_147_483_647;
    yield state / 2_147_483_647;
  }
}

const entriesOf = <K extends string, V>(record: Record<K, V>) => Object.entries(record) as [K, V][];

export function seedMoney(demo: Demo) {
  const { company, person, project, legalEntity } = demo;
  const longAgo = daysFromNow(-400);

  const accountOf = new Map<string, { id: string; legalEntityId: string }>();
  for (const [name, { type, of }] of entriesOf(ACCOUNTS)) {
    const account = accounts.of(company).insert({
      name,
      type,
      currency: 'RUB',
      isDefault: name === 'Расчётный счёт',
      legalEntityId: legalEntity(of).id,
    });
    accountOf.set(name, account);
  }

  const itemOf = new Map<string, string>();
  for (const [type, names] of [['income', INCOME] as const, ['expense', EXPENSE] as const]) {
    for (const name of names) {
      const source = MADE_BY_AI.includes(name) ? 'ai' : 'manual';
      itemOf.set(name, items.of(company).insert({ name, type, source, createdAt: longAgo }).id);
    }
  }

  for (const [name, inn] of entriesOf(PARTIES)) {
    const party: Counterparty = {
      name,
      type: 'supplier',
      inn,
      legalAddress: null,
      legalEntityId: null,
      bankDetails: null,
      contactInfo: null,
    };
    counterparties.of(company).insert(party);
  }
  for (const [owner, names] of Object.entries(BOUND)) {
    const legalEntityId = legalEntities.of(company).find('name', owner)?.id;
    for (const name of names) {
      const party = counterparties.of(company).find('name', name);
      if (party) counterparties.of(company).update(party.id, { legalEntityId });
    }
  }

  const accountant = person('Ольга Миронова');
  const cashier = person('Марина Белова');
  const office = cashLocations.of(company).insert({ name: 'Офис на Менжинского' });
  cashLocations.of(company).insert({ name: 'Шоурум «Северный квартал»' });
  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();
  const shift = cashShifts.of(company).insert({
    userId: cashier.id,
    status: 'open',
    openedAt: minutesAgo(130),
    closedAt: null,
    locationId: office.id,
  });

  const today = localDay();
  const book = (entry: Entry, at: string, more: Partial<MoneyOperation> = {}) => {
    const account = accountOf.get(entry.account ?? 'Расчётный счёт');
    const day = localDay(at);
    if (!account || day > today) return;
    operations.of(company).insert({
      type: (INCOME as readonly string[]).includes(entry.item) ? 'income' : 'expense',
      amount: entry.amount.toFixed(2),
      accountId: account.id,
      itemId: itemOf.get(entry.item) ?? null,
      counterpartyId: counterparties.of(company).find('name', entry.party ?? '')?.id ?? null,
      legalEntityId: account.legalEntityId,
      projectId: entry.project ? project(entry.project).id : null,
      operationDate: `${day}T00:00:00.000Z`,
      comment: entry.text,
      source: entry.isAi ? 'ai' : 'manual',
      userId: accountant.id,
      cashShiftId: null,
      createdAt: at,
      ...more,
    });
  };

  const chance = chances();
  const varied = (amount: number, by: number) =>
    Math.round((amount + (chance.next().value ?? 0) * by) / 10) * 10;
  let bought = 0;
  for (let month = 11; month >= 0; month--) {
    const at = (day: number, hours: number) => {
      const date = new Date();
      return new Date(date.getFullYear(), date.getMonth() - month, day, hours, 20).toISOString();
    };
    for (const [day, entry, by] of MONTHLY) {
      book({ ...entry, amount: varied(entry.amount, by) }, at(day, 10));
    }
    for (let n = 0; n < PURCHASES_EACH_MONTH; n++) {
      const entry = PURCHASES[bought++ % PURCHASES.length];
      if (entry)
        book({ ...entry, amount: varied(entry.amount, entry.amount / 8) }, at(2 + n * 4, 14));
    }
  }
  for (const [days, entry] of PAYMENTS) book(entry, daysFromNow(-days, '12:40'));
  // Just after midnight they are today's all the same.
  const operationDate = `${today}T00:00:00.000Z`;
  for (const [n, entry] of TODAY.entries()) {
    book(entry, minutesAgo(200 - n * 30), { operationDate });
  }
  for (const [n, entry] of TODAY_IN_SHIFT.entries()) {
    const own = { operationDate, userId: cashier.id, cashShiftId: shift.id };
    book(entry, minutesAgo(95 - n * 50), own);
  }

  const [year = 0, month = 0] = today.split('-').map(Number);
  for (const [periodType, start, plannedIncome, plannedExpense] of [
    ['month', new Date(year, month - 1), 2_600_000, 2_150_000],
    ['month', new Date(year, month), 2_700_000, 2_200_000],
    ['year', new Date(year, 0), 26_000_000, 22_500_000],
    ['year', new Date(year + 1, 0), 29_000_000, 24_500_000],
  ] as const) {
    // The dashboard opens on the default legal entity, so that has the plan too.
    for (const legalEntityId of [null, String(company.settings.defaultLegalEntityId)]) {
      plans.of(company).insert({
        periodType,
        periodStart: localDay(start),
        legalEntityId,
        plannedIncome,
        plannedExpense,
        plannedProfit: plannedIncome - plannedExpense,
        sourceDocumentId: null,
      });
    }
  }
}
