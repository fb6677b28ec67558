import { NoResponseError } from '@/lib/http';
import { sendOnce } from './sendOnce';

test('a message that the chat shows by now can be sent a second time', async () => {
  const stored: { id: string; body: string }[] = [];
  let isOnline = false;
  const send = (shown: typeof stored) =>
    sendOnce(
      {
        id: 'chat',
        shown,
        read: async () => {
          if (!isOnline) throw new NoResponseError('GET');
          return [...stored];
        },
      },
      ({ body }) => body === 'Да',
      async () => {
        stored.push({ id: `${stored.length}`, body: 'Да' });
        if (!isOnline) throw new NoResponseError('POST');
      },
    );
  await expect(send([])).rejects.toThrow();
  isOnline = true;
  await expect(send([...stored])).rejects.toThrow(/^Такое сообщение уже есть/);
  expect(stored).toHaveLength(1);
  await send([...stored]);
  expect(stored).toHaveLength(2);
});
