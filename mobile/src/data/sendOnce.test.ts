import { NoResponseError } from '@/lib/http';
import { sendOnce } from './sendOnce';

test('a message without a response goes out again only once the user has seen it', async () => {
  const stored: { id: string; body: string }[] = [];
  let isOnline = false;
  const send = (text: string, shown: typeof stored | undefined) =>
    sendOnce(
      {
        id: text,
        shown,
        read: async () => {
          if (!isOnline) throw new NoResponseError('GET');
          return [...stored];
        },
      },
      ({ body }) => body === text,
      async () => {
        stored.push({ id: `${stored.length}`, body: text });
        if (!isOnline) throw new NoResponseError('POST');
      },
    );
  const bodies = () => stored.map(({ body }) => body);
  await expect(send('Да', undefined)).rejects.toThrow();
  expect(stored).toHaveLength(0);
  await expect(send('Да', [])).rejects.toThrow();
  isOnline = true;
  await send('Счёт', undefined);
  await expect(send('Да', [...stored])).rejects.toThrow(/^Такое сообщение уже есть/);
  expect(bodies()).toEqual(['Да', 'Счёт']);
  await send('Да', [...stored]);
  expect(bodies()).toEqual(['Да', 'Счёт', 'Да']);
  // Words that are added to such a text could bring it a second time.
  isOnline = false;
  await expect(send('Буду', [...stored])).rejects.toThrow();
  isOnline = true;
  await expect(send('Буду в десять', [...stored])).rejects.toThrow(
    /^Начало этого сообщения уже есть/,
  );
  expect(bodies()).toEqual(['Да', 'Счёт', 'Да', 'Буду']);
  await send('Буду в десять', [...stored]);
  expect(bodies().at(-1)).toBe('Буду в десять');
  // Further up in the chat it is an old message, and this a new one.
  isOnline = false;
  await expect(send('Спасибо', [...stored])).rejects.toThrow();
  isOnline = true;
  await send('Жду', [...stored]);
  await send('Спасибо, всё есть', [...stored]);
  expect(bodies().at(-1)).toBe('Спасибо, всё есть');
});

test('the same words sent again at once are not taken for the first ones', async () => {
  const stored: { id: string }[] = [];
  const chat = { id: 'Да, да', shown: [], read: async () => [...stored] };
  const isIt = () => true;
  await sendOnce(chat, isIt, async () => stored.push({ id: '0' }));
  const lose = () => Promise.reject(new NoResponseError('POST'));
  await expect(sendOnce(chat, isIt, lose)).rejects.toThrow();
  await sendOnce(chat, isIt, async () => stored.push({ id: '1' }));
  expect(stored).toHaveLength(2);
});
