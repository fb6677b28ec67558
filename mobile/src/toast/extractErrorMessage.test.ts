import { ApiRequestError } from '@/lib/apiClient';
import { extractErrorMessage } from './extractErrorMessage';

const apiError = (status: number, body: unknown) =>
  new ApiRequestError(status, '/a', 'https://x.ru/api/a', 'POST', body);

test.each<[string, unknown, string]>([
  ['the server’s message', apiError(400, { message: 'Нет счёта' }), 'Нет счёта'],
  ['the same as a text', apiError(400, '{"message":"Нет счёта"}'), 'Нет счёта'],
  ['a file too large', apiError(413, { message: 'Payload' }), 'Файл слишком большой для сервера.'],
  ['a list of messages', apiError(400, { message: ['a'] }), 'API request failed: 400 POST'],
  ['a page', apiError(502, '<html>'), 'API request failed: 502 POST https://x.ru/api/a'],
  ['an empty response', apiError(500, null), 'API request failed: 500 POST'],
  ['an error of the app', new Error('Укажите сумму'), 'Укажите сумму'],
  ['an error without words', new Error(''), 'Не удалось'],
  ['a thrown text', 'oops', 'Не удалось'],
])('the text for %s', (_, error, text) => {
  expect(extractErrorMessage(error, 'Не удалось')).toContain(text);
});
