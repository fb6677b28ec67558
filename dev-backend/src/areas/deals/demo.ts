import { daysFromNow, localDay } from '../../core/time';
import type { Demo } from '../../demo';
import { BLANK_DOCUMENT, documents } from '../documents';
import { dealStatuses, deals, newDocument } from './records';
import { documentPayload, writeDocumentText } from './writing';

type Seed = {
  name: string;
  party: Parameters<Demo['counterparty']>[0];
  owner: Parameters<Demo['person']>[0];
  amount: number;
  status: string | null;
  about: string;
  /** Days from today. */
  signed: number;
  due: number;
  by?: Parameters<Demo['legalEntity']>[0];
  documentRoutes?: readonly ('contract' | 'invoice')[];
};

const DEALS: readonly Seed[] = [
  {
    name: 'Баня в Подрезково',
    party: 'Семья Ковалёвых',
    owner: 'Анна Соколова',
    amount: 1_290_000,
    status: 'Завершена',
    about: 'Баня из бруса 6 × 5 м с террасой',
    signed: -210,
    due: -47,
    by: 'ИП Соколова А. В.',
    documentRoutes: ['contract'],
  },
  {
    name: 'Дом в Нагорном под ключ',
    party: 'Семья Ковалёвых',
    owner: 'Анна Соколова',
    amount: 14_850_000,
    status: 'В работе',
    about: 'Двухэтажный дом из газобетона, 186 м², с отделкой',
    signed: -68,
    due: 124,
    documentRoutes: ['contract', 'invoice'],
  },
  {
    name: 'Перепланировка клиники',
    party: 'Клиника «Здоровая семья»',
    owner: 'Дмитрий Волков',
    amount: 7_920_000,
    status: 'В работе',
    about: 'Шесть кабинетов на третьем этаже, Варшавское шоссе, 33',
    signed: -31,
    due: 61,
    documentRoutes: ['contract'],
  },
  {
    name: 'Шоурум жилого комплекса',
    party: 'ООО «Северный квартал»',
    owner: 'Дмитрий Волков',
    amount: 4_185_000,
    status: 'В работе',
    about: 'Отделка и мебель офиса продаж',
    signed: -74,
    due: -6,
    documentRoutes: ['contract'],
  },
  {
    name: 'Ремонт кофейни',
    party: 'Кофейня «Зерно»',
    owner: 'Дмитрий Волков',
    amount: 2_360_000,
    status: 'В работе',
    about: 'Отделка зала и кухни, 94 м², работы ночью',
    signed: -26,
    due: 19,
    by: 'ИП Соколова А. В.',
    documentRoutes: ['contract', 'invoice'],
  },
  {
    name: 'Навес для детского отделения',
    party: 'Клиника «Здоровая семья»',
    owner: 'Дмитрий Волков',
    amount: 318_500,
    status: 'Отказ',
    about: 'Навес из поликарбоната над входом',
    signed: -20,
    due: 10,
  },
  {
    name: 'Отделка квартир, корпус 3',
    party: 'ООО «Северный квартал»',
    owner: 'Анна Соколова',
    amount: 6_740_000,
    status: 'Договор',
    about: 'Чистовая отделка 14 квартир по дизайн-проекту',
    signed: 4,
    due: 150,
    documentRoutes: ['contract'],
  },
  {
    name: 'Летняя веранда кофейни',
    party: 'Кофейня «Зерно»',
    owner: 'Дмитрий Волков',
    amount: 385_000,
    status: 'Переговоры',
    about: 'Деревянный настил, перголы и свет на восемь столов',
    signed: 0,
    due: 33,
    by: 'ИП Соколова А. В.',
  },
];

/** What a new document may be taken from. */
const SAMPLES = {
  'Договор подряда (образец)': [
    '1. Исполнитель выполняет строительные работы по смете, Заказчик принимает и оплачивает их.',
    '2. Материалы закупает Исполнитель, их стоимость входит в цену.',
    '3. Работы принимаются по акту в течение пяти рабочих дней.',
    '4. Гарантия на работы — 24 месяца.',
  ],
  'Договор поставки материалов (образец)': [
    '1. Поставщик передаёт материалы по спецификации, Покупатель принимает их по количеству и качеству.',
    '2. Доставка и разгрузка входят в цену.',
    '3. Брак заменяется за три рабочих дня.',
  ],
  'Соглашение о дополнительных работах (образец)': [
    '1. Стороны дополняют смету работами из приложения.',
    '2. Срок продлевается на время дополнительных работ.',
  ],
} satisfies Record<string, string[]>;

const midnight = (days: number) => `${localDay(daysFromNow(days))}T00:00:00.000Z`;

export function seedDeals(demo: Demo) {
  const { company } = demo;
  for (const [title, points] of Object.entries(SAMPLES)) {
    documents.of(company).insert({
      ...BLANK_DOCUMENT,
      title,
      createdByUserId: demo.person('Ольга Миронова').id,
      payload: { content: points.join('\n') },
      createdAt: daysFromNow(-240, '12:10'),
    });
  }
  for (const {
    party,
    owner,
    amount,
    status,
    about,
    signed,
    due,
    by,
    documentRoutes,
    name,
  } of DEALS) {
    const createdAt = daysFromNow(Math.min(signed, 0) - 6, '11:20');
    const ownerUser = demo.person(owner);
    const deal = deals.of(company).insert({
      name,
      counterpartyId: demo.counterparty(party).id,
      legalEntityId: demo.legalEntity(by ?? 'ООО «СтройДом»').id,
      amount: amount.toFixed(2),
      plannedExecutionAt: midnight(due),
      contractSignedAt: midnight(signed),
      goodsRef: about,
      ownerUserId: ownerUser.id,
      statusId: status && (dealStatuses.of(company).find('name', status)?.id ?? null),
      createdAt,
    });
    for (const stage of documentRoutes ?? []) {
      const text = writeDocumentText(stage, deal, '', { company });
      newDocument(
        deal,
        { company, user: ownerUser },
        {
          stage,
          title: `${stage === 'contract' ? 'Договор' : 'Счёт на аванс'} по сделке «${name}»`,
          payload: documentPayload(text, text, ''),
          createdAt,
        },
      );
    }
  }
}
