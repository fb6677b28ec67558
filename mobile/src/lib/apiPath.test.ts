import { path, query } from './apiPath';

test.each([
  ['a/b ?c', '/api/tasks/a%2Fb%20%3Fc/messages'],
  ['1.5', '/api/tasks/1.5/messages'],
  ['.', '/api/tasks/%252E/messages'],
  ['..', '/api/tasks/%252E%252E/messages'],
])('the id %p stays one component of the URL', (id, sent) => {
  expect(new URL(`http://backend/api${path`/tasks/${id}/messages`}`).pathname).toBe(sent);
});

test('a query is encoded as browsers do it', () => {
  const q = 'Счёт №5 + "a&b=c" (50%) ~!*\'-_. 😀 \uD83D';
  expect(query({ q, page: 0, status: '' }, 'q', 'status', 'page')).toBe(
    `${new URLSearchParams({ q })}&page=0`,
  );
});
