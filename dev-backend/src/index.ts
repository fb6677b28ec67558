import { fileURLToPath } from 'node:url';
import { serve } from '@hono/node-server';
import { createApp } from './app';
import { PEOPLE } from './core/demoCompany';
import { DEMO_PASSWORD } from './demo';
import { demoOfToday } from './demoOfToday';

const port = Number(process.env.PORT ?? 3000);
const webRoot =
  process.env.WEB_ROOT ?? fileURLToPath(new URL('../../mobile/dist', import.meta.url));

serve({ fetch: createApp(webRoot, demoOfToday()).fetch, port }, () => {
  console.log(`\nПриложение:  http://localhost:${port}`);
  console.log(`Письма:      http://localhost:${port}/api/dev/mail`);
  console.log(`Вход:        ${PEOPLE['Анна Соколова'].email}, пароль ${DEMO_PASSWORD}`);
  const others = Object.values(PEOPLE).slice(2, 6);
  console.log(`             и с тем же паролем: ${others.map(({ email }) => email).join(', ')}`);
  console.log(`             ${PEOPLE['Ольга Миронова'].email} выбирает одну из двух компаний\n`);
});
