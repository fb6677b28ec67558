import { fileURLToPath } from 'node:url';
import { serve } from '@hono/node-server';
import { createApp } from './app';
import { DEMO_PASSWORD, seedDemo } from './demo';

const port = Number(process.env.PORT ?? 3000);
const webRoot =
  process.argv[2] ??
  process.env.WEB_ROOT ??
  fileURLToPath(new URL('../../mobile/dist', import.meta.url));

const { person, people } = await seedDemo();
const server = serve({ fetch: createApp(webRoot).fetch, port }, () => {
  console.log(`\nПриложение:  http://localhost:${port}`);
  console.log(`Письма:      http://localhost:${port}/api/dev/mail`);
  console.log(`Вход:        ${person('Анна Соколова').email}, пароль ${DEMO_PASSWORD}`);
  const others = people.slice(2, 6).map((name) => person(name).email);
  console.log(`             и с тем же паролем: ${others.join(', ')}`);
  console.log(`             ${person('Ольга Миронова').email} выбирает одну из двух компаний\n`);
});

server.on('error', (error: NodeJS.ErrnoException) => {
  const taken = error.code === 'EADDRINUSE';
  console.error(taken ? `Порт ${port} занят. Укажите другой: PORT=3001` : error.message);
  process.exit(1);
});
