import type { Demo } from '../../core/demoCompany';
import { daysFromNow, localDay } from '../../core/time';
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
  /** Days from today. A contract is signed a few days before its advance in the money seed. */
  signed: number;
  due: number;
  by?: Parameters<Demo['legalEntity']>[0];
  project?: Parameters<Demo['project']>[0];
  documentRoutes?: readonly ('contract' | 'invoice')[];
};

const DEALS: readonly Seed[] = [
  {
    name: 'Баня в Подрезково',
    project: 'Баня в Подрезково',
    party: 'Семья Ковалёвых',
    owner: 'Анна Соколова',
    amount: 1_290_000,
    status: 'Завершена',
    about: 'Баня из бруса 6 × 5 м с террасой',
    signed: -354,
    due: -47,
    by: 'ИП Соколова А. В.',
    documentRoutes: ['contract'],
  },
  {
    name: 'Дом в Нагорном под ключ',
    project: 'Дом в Нагорном',
    party: 'Семья Ковалёвых',
    owner: 'Анна Соколова',
    amount: 14_850_000,
    status: 'В работе',
    about: 'Двухэтажный дом из газобетона, 186 м², с отделкой',
    signed: -341,
    due: 124,
    documentRoutes: ['contract', 'invoice'],
  },
  {
    name: 'Перепланировка клиники',
    project: 'Клиника на Варшавском шоссе',
    party: 'Клиника «Здоровая семья»',
    owner: 'Дмитрий Волков',
    amount: 7_920_000,
    status: 'В работе',
    about: 'Шесть кабинетов на третьем этаже, Варшавское шоссе, 33',
    signed: -267,
    due: 61,
    documentRoutes: ['contract'],
  },
  {
    name: 'Шоурум жилого комплекса',
    project: 'Шоурум «Северный квартал»',
    party: 'ООО «Северный квартал»',
    owner: 'Дмитрий Волков',
    amount: 4_185_000,
    status: 'В работе',
    about: 'Отделка и мебель офиса продаж',
    signed: -207,
    due: -6,
    documentRoutes: ['contract'],
  },
  {
    name: 'Ремонт кофейни',
    project: 'Ремонт кофейни «Зерно»',
    party: 'Кофейня «Зерно»',
    owner: 'Дмитрий Волков',
    amount: 2_360_000,
    status: 'В работе',
    about: 'Отделка зала и кухни, 94 м², работы ночью',
    signed: -55,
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

function documentStatus(stage: 'contract' | 'invoice', signed: number, dealStatus: string | null) {
  if (signed > 0) return 'review';
  return stage === 'invoice' || dealStatus === 'Завершена' ? 'executed' : 'signed';
}

export function seedDeals(demo: Demo) {
  const { company } = demo;
  for (const [title, points] of Object.entries(SAMPLES)) {
    documents.of(company).insert({
      ...BLANK_DOCUMENT,
      title,
      createdByUserId: demo.person('Ольга Миронова').id,
      payload: { content: points.join('\n') },
      createdAt: daysFromNow(-380, '12:10'),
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
    project,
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
          status: documentStatus(stage, signed, status),
          projectId: project ? demo.project(project).id : null,
          title: `${stage === 'contract' ? 'Договор' : 'Счёт на аванс'} по сделке «${name}»`,
          payload: documentPayload(text, text, ''),
          createdAt,
        },
      );
    }
  }
}
