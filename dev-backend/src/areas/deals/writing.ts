import type { DealDocumentStage } from '@/api/money/deals';
import type { Me } from '../../core/sessions';
import type { Stored } from '../../core/store';
import { localDay } from '../../core/time';
import { legalEntities } from '../companies';
import { counterparties } from '../counterparties';
import type { Document } from '../documents';
import type { Deal } from './records';

const dayInWords = (at: string | null) =>
  new Date(at ?? `${localDay()}T00:00:00.000Z`).toLocaleDateString('ru-RU', {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    timeZone: 'UTC',
  });

const roubles = (amount: string | null) =>
  amount === null ? 'определяется сметой' : `${Number(amount).toLocaleString('ru-RU')} ₽`;

const withFullStop = (text: string) => text.trim().replace(/[.\s]*$/, '.');

type Terms = Omit<Deal, 'ownerUserId' | 'statusId'>;

/** Stands in for the AI: a document with the deal's own data and what the user has asked for. */
export function writeDocumentText(
  stage: DealDocumentStage,
  deal: Terms,
  wish: string,
  { company }: Pick<Me, 'company'>,
): string {
  const seller = legalEntities.of(company).get(deal.legalEntityId)?.name ?? company.name;
  const buyer = counterparties.of(company).get(deal.counterpartyId)?.name ?? 'Заказчик';
  const subject = withFullStop(deal.goodsRef || wish || deal.name);
  const due = deal.plannedExecutionAt
    ? `до ${dayInWords(deal.plannedExecutionAt)}`
    : 'в сроки по согласованному графику';
  if (stage !== 'contract') {
    return [
      `Дата: ${dayInWords(null)}`,
      `Продавец: ${seller}`,
      `Покупатель: ${buyer}`,
      '',
      `Основание: ${subject}`,
      `Итого: ${roubles(deal.amount)}`,
    ].join('\n');
  }
  const terms = [
    ['Предмет договора', subject, ...(wish && deal.goodsRef ? [withFullStop(wish)] : [])],
    [
      'Цена и порядок расчётов',
      `Цена договора: ${roubles(deal.amount)}.`,
      'Аванс 30 % оплачивается в течение пяти рабочих дней после подписания, остаток — после приёмки.',
    ],
    ['Сроки', withFullStop(`Исполнитель выполняет обязательства ${due}`)],
    [
      'Ответственность и споры',
      'За просрочку начисляются пени 0,1 % за каждый день, но не более 10 % цены договора.',
      'Споры решаются переговорами, затем в арбитражном суде по месту нахождения ответчика.',
    ],
  ];
  return [
    `г. Москва, ${dayInWords(deal.contractSignedAt)}`,
    '',
    `${seller}, далее «Исполнитель», и ${buyer}, далее «Заказчик», заключили договор о следующем.`,
    ...terms.flatMap(([heading, ...points], index) => [
      '',
      `${index + 1}. ${heading}`,
      ...points.map((point, number) => `${index + 1}.${number + 1}. ${point}`),
    ]),
    '',
    `Исполнитель: ${seller} ____________`,
    `Заказчик: ${buyer} ____________`,
  ].join('\n');
}

/** `written` tells a text as it was written here from one that people have changed. */
export const documentPayload = (content: string, written: string | undefined, wish: string) => ({
  content,
  written: written ?? null,
  wish,
});

export const isAsWritten = ({ payload }: Stored<Document>) =>
  typeof payload.content === 'string' && payload.content === payload.written;
