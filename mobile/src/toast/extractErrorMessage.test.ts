import { ApiRequestError } from '@/lib/apiClient';
import { extractErrorMessage } from './extractErrorMessage';

const answered = (status: number, body: unknown) =>
  new ApiRequestError(status, '/a', 'https://x.ru/api/a', 'POST', body);

test.each<[string, unknown, string]>([
  ['the server’s message', answered(400, { message: 'Нет счёта' }), 'Нет счёта'],
  ['the same as a text', answered(400, '{"message":"Нет счёта"}'), 'Нет счёта'],
  ['a file too large', answered(413, { message: 'Payload' }), 'Файл слишком большой для сервера.'],
  ['a list of messages', answered(400, { message: ['a'] }), 'API request failed: 400 POST'],
  ['a page', answered(502, '<html>'), 'API request failed: 502 POST https://x.ru/api/a'],
  ['an empty answer', answered(500, null), 'API request failed: 500 POST'],
  ['an error of the app', new Error('Укажите сумму'), 'Укажите сумму'],
  ['an error without words', new Error(''), 'Не удалось'],
  ['a thrown text', 'oops', 'Не удалось'],
])('%s is told', (_, error, text) => {
  expect(extractErrorMessage(error, 'Не удалось')).toContain(text);
});
