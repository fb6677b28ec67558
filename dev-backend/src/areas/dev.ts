import { html } from 'hono/html';
import type { Area } from '../core/area';
import { badRequest, notFound } from '../core/errors';
import { bodyOf, done, router, textOf } from '../core/http';
import { newestFirst } from '../core/lists';
import { mailTo, outbox } from '../core/mail';
import { expireAccessToken } from '../core/sessions';
import { receiveCall, receiveMessage } from './communications/records';
import { receiveFiscalWebhook } from './fiscal';
import { unfetchedEmails } from './mail/records';

const open = router();

/** The system e-mails that would have been sent: a page for people, `?to=` as JSON for tests. */
open.get('/dev/mail', (c) => {
  const { to } = c.req.query();
  if (to) return c.json(mailTo(to).sort(newestFirst));
  const emails = outbox.all().sort(newestFirst);
  return c.html(html`<!doctype html>
    <html lang="ru">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <title>Письма</title>
      <body style="font: 16px/1.5 sans-serif; max-width: 40rem; margin: 2rem auto; padding: 0 1rem">
        <h1>Письма</h1>
        ${emails.length === 0 ? html`<p>Писем пока нет.</p>` : ''}
        ${emails.map(
          (email) => html`<article>
            <h2>${email.subject}</h2>
            <p>Кому: ${email.to} · ${email.createdAt}</p>
            <p>${email.text}</p>
            ${email.link ? html`<p><a href="${email.link}">${email.link}</a></p>` : ''}
          </article>`,
        )}
      </body>
    </html>`);
});

/** The session of this access token has to renew itself at its next request. */
open.post('/dev/expire-access-token', async (c) => {
  if (!expireAccessToken(textOf((await bodyOf(c)).accessToken)))
    throw notFound('Нет такого сеанса.');
  return done(c);
});

// These play the outside world for the caller's company.
const incoming = router();

function requiredText(body: Record<string, unknown>, field: string) {
  const text = textOf(body[field]);
  if (!text) throw badRequest(`Укажите ${field}.`);
  return text;
}

incoming.post('/dev/incoming-email', async (c) => {
  const body = await bodyOf(c);
  const email = unfetchedEmails.of(c.var.me.company).insert({
    fromEmail: requiredText(body, 'from'),
    toEmail: textOf(body.to) || null,
    subject: textOf(body.subject) || null,
    bodyHtml: textOf(body.bodyHtml),
  });
  return c.json(email, 201);
});

incoming.post('/dev/incoming-message', async (c) => {
  const body = await bodyOf(c);
  const chat = {
    channel: body.channel === 'max' ? 'max' : 'telegram',
    externalChatId: requiredText(body, 'chatId'),
    externalDisplayName: textOf(body.name) || null,
    externalUsername: textOf(body.username) || null,
  } as const;
  return c.json(receiveMessage(c.var.me.company, chat, requiredText(body, 'text')), 201);
});

incoming.post('/dev/incoming-call', async (c) => {
  const body = await bodyOf(c);
  const call = receiveCall(c.var.me.company, {
    from: requiredText(body, 'from'),
    durationSec: Number(body.durationSec) || 0,
    transcriptText: textOf(body.transcript) || null,
  });
  return c.json(call, 201);
});

incoming.post('/dev/incoming-receipt', async (c) => {
  const body = await bodyOf(c);
  const entry = receiveFiscalWebhook(c.var.me.company, {
    provider: requiredText(body, 'provider'),
    providerCompanyRef: requiredText(body, 'providerCompanyRef'),
    key: requiredText(body, 'key'),
    amount: requiredText(body, 'amount'),
  });
  return c.json(entry, 201);
});

export const dev: Area =
  process.env.NODE_ENV === 'production' ? {} : { open: [open], routes: [incoming] };
