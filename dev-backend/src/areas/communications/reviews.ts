import type * as api from '@/api/commApi';
import { notFound } from '../../core/errors';
import { can, router } from '../../core/http';
import { newestFirst } from '../../core/lists';
import { Collection } from '../../core/store';
import { contactAt } from '../crm/records';
import { emails } from '../mail/records';
import { calls, threadMessages, threads } from './records';

type Review = Omit<api.NegotiationReviewDetail, 'id'> & { crmContactId: string; version: number };

const negotiationReviews = new Collection<Review>();

/** Scripted: only the counts come from the contact's own traffic. */
function analyse(company: { id: string }, contactId: string) {
  const messages = threads
    .of(company)
    .where('crmContactId', contactId)
    .flatMap(({ id }) => threadMessages.of(company).where('threadId', id)).length;
  const mails = emails.of(company).where('crmContactId', contactId).length;
  const talks = calls.of(company).where('crmContactId', contactId).length;
  if (messages + mails + talks === 0) {
    return { status: 'failed', error: 'С этим контактом ещё нет переписки и звонков.' };
  }
  const payload = {
    summary: 'Клиент заинтересован и уточняет состав работ и сроки.',
    tone: 'доброжелательная',
    nextStep: 'Отправить обновлённую смету и назначить встречу.',
    objections: ['цена выше ожидаемой'],
    agreements: ['смета до пятницы', 'выезд на объект'],
    risks: ['сравнивает с другими подрядчиками'],
    lastContactByChannel: `сообщений: ${messages}, писем: ${mails}, звонков: ${talks}`,
    disclaimer: 'Оценка составлена автоматически и может быть неточной.',
  };
  return { status: 'ready', payload };
}

export function addReview(company: { id: string }, crmContactId: string) {
  const table = negotiationReviews.of(company);
  const version = table.where('crmContactId', crmContactId).length + 1;
  return table.insert({ crmContactId, version, ...analyse(company, crmContactId) });
}

export const reviews = router();

const PATH = '/crm/contacts/:id/negotiation-reviews';

reviews.get(PATH, can('crm'), (c) =>
  c.json<api.NegotiationReview[]>(
    negotiationReviews
      .of(c.var.me.company)
      .where('crmContactId', contactAt(c, c.req.param('id')).id)
      .sort(newestFirst)
      .map(({ id, version, status, payload }) => ({
        id,
        version,
        status,
        preview: payload?.summary ?? null,
      })),
  ),
);

reviews.get(`${PATH}/:reviewId`, can('crm'), (c) => {
  const review = negotiationReviews.of(c.var.me.company).get(c.req.param('reviewId'));
  if (!review || review.crmContactId !== c.req.param('id')) throw notFound('Оценка не найдена.');
  return c.json<api.NegotiationReviewDetail>(review);
});

reviews.post(PATH, can('crm'), (c) =>
  c.json({ id: addReview(c.var.me.company, contactAt(c, c.req.param('id')).id).id }, 201),
);
