import { html } from 'hono/html';
import type { Area } from '../core/area';
import { notFound } from '../core/errors';
import { bodyOf, done, router, textOf } from '../core/http';
import { newestFirst } from '../core/lists';
import { mailTo, outbox } from '../core/mail';
import { expireAccessToken } from '../core/sessions';

const open = router();

/** The letters that would have been sent: a page for people, `?to=` as JSON for tests. */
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

export const dev: Area = process.env.NODE_ENV === 'production' ? {} : { open: [open] };
