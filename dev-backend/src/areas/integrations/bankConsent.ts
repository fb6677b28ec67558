import { randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import { adminsOnly, router } from '../../core/http';
import { daysFromNow } from '../../core/time';
import { bankConnectionOf, bankConnections } from './banks';

/** Consents that have been requested and not yet given, by their one-time `state`. */
const requested = new Map<string, { company: { id: string }; connectionId: string }>();

export const authorizeUrl = router();

authorizeUrl.get('/integration/sber/oauth/authorize-url', adminsOnly, (c) => {
  const { id } = bankConnectionOf(c, c.req.query('connectionId'));
  const state = randomUUID();
  requested.set(state, { company: c.var.me.company, connectionId: id });
  return c.json({ authorizeUrl: `${new URL(c.req.url).origin}/api/dev/bank-consent/${state}` });
});

const page = (content: ReturnType<typeof html>) => html`<!doctype html>
  <html lang="ru">
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Учебный банк</title>
    <body style="font: 16px/1.5 sans-serif; max-width: 24rem; margin: 3rem auto; padding: 0 1rem">
      <h1>Учебный банк</h1>
      ${content}
    </body>
  </html>`;

/** Stands in for the bank's own page. */
export const consentPage = router();

consentPage.get('/dev/bank-consent/:state', (c) =>
  c.html(
    page(html`<form method="post">
      <p>Приложение запрашивает доступ к выпискам по вашему счёту.</p>
      <button name="decision" value="allow">Разрешить</button>
      <button name="decision" value="deny">Отказать</button>
    </form>`),
  ),
);

consentPage.post('/dev/bank-consent/:state', async (c) => {
  const state = c.req.param('state');
  const { decision } = await c.req.parseBody();
  const consent = requested.get(state);
  requested.delete(state);
  const result = new URLSearchParams({ sber_oauth: 'ok', state });
  if (consent && decision === 'allow') {
    const oauthExpiresAt = daysFromNow(180);
    bankConnections.of(consent.company).update(consent.connectionId, { oauthExpiresAt });
  } else {
    result.set('sber_oauth', 'error');
    result.set('reason', consent ? 'Вы отказали в доступе.' : 'Ссылка устарела.');
  }
  // A phone follows the link; the browser app gets it through the channel of `incomingLinks.web`.
  return c.html(
    page(html`<p><a id="back" href="tavrix://integrations?${result.toString()}">Вернуться в приложение</a></p>
      <p>В браузере просто закройте эту вкладку.</p>
      <script>new BroadcastChannel('app-links').postMessage(document.getElementById('back').href)</script>`),
  );
});
