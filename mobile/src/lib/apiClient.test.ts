import { fakeBackend } from '../../test/fakeBackend';
import { useAuthStore } from '../session/authStore';
import { ApiRequestError, apiRequest, login, logout } from './apiClient';

const session = () => useAuthStore.getState();

beforeEach(() => session().setSession({ accessToken: 'old', refreshToken: 'r1' }));

const renewed = { accessToken: 'new', refreshToken: 'r2' };
const statusOf = (request: Promise<unknown>) =>
  request.then(
    () => 200,
    (error: unknown) => (error instanceof ApiRequestError ? error.status : String(error)),
  );

test('three requests with an expired token share one renewal and are repeated once', async () => {
  const calls = fakeBackend(({ path, headers }) => {
    if (path === '/auth/mobile/refresh') return { body: renewed };
    return headers.Authorization === 'Bearer new' ? { body: { path } } : { status: 401 };
  });
  const answers = await Promise.all(['/a', '/b', '/c'].map((path) => apiRequest(path, 'GET')));
  expect(answers).toEqual([{ path: '/a' }, { path: '/b' }, { path: '/c' }]);
  expect(calls.filter((call) => call.path === '/auth/mobile/refresh')).toHaveLength(1);
  expect(calls).toHaveLength(7);
  expect(session().refreshToken).toBe('r2');
});

test.each([
  { renewal: 403, signedIn: false },
  { renewal: 500, signedIn: true },
])('a renewal answered $renewal leaves the first 401', async ({ renewal, signedIn }) => {
  fakeBackend(({ path }) => ({ status: path === '/auth/mobile/refresh' ? renewal : 401 }));
  expect(await statusOf(apiRequest('/a', 'GET'))).toBe(401);
  expect(session().accessToken !== null).toBe(signedIn);
});

test('a renewal that answers after the sign-out signs nobody back in', async () => {
  let answerRenewal = () => {};
  const renewalAsked = new Promise<void>((asked) => {
    fakeBackend(({ path }) => {
      if (path !== '/auth/mobile/refresh') return { status: path === '/a' ? 401 : 200 };
      asked();
      return new Promise((resolve) => {
        answerRenewal = () => resolve({ body: renewed });
      });
    });
  });
  const request = statusOf(apiRequest('/a', 'GET'));
  await renewalAsked;
  await logout();
  answerRenewal();
  expect(await request).toBe(401);
  expect(session().accessToken).toBeNull();
});

test('a 401 is not repeated with the token of the next session', async () => {
  const calls = fakeBackend(async () => {
    await session().setSession({ accessToken: 'other user', refreshToken: 'r9' });
    return { status: 401 };
  });
  expect(await statusOf(apiRequest('/a', 'GET'))).toBe(401);
  expect(calls).toHaveLength(1);
  expect(session().accessToken).toBe('other user');
});

test('an answer for a session that has ended reaches nobody', async () => {
  fakeBackend(async () => {
    await session().clearAuth();
    return { body: { secret: true } };
  });
  expect(await statusOf(apiRequest('/a', 'GET'))).toContain('Сеанс завершён');
});

test('a wrong password is reported at once', async () => {
  const calls = fakeBackend(() => ({ status: 401, body: { message: 'Неверный пароль' } }));
  expect(await statusOf(login('a@b.ru', 'x'))).toBe(401);
  expect(calls).toHaveLength(1);
  expect(calls[0]?.body).toEqual({ email: 'a@b.ru', password: 'x' });
});

test.each([
  { text: '{"message":"Нет"}', body: { message: 'Нет' } },
  { text: '<html>', body: '<html>' },
  { text: '', body: '' },
])('the error body $text is read', async ({ text, body }) => {
  fakeBackend(() => ({ status: 400, body: text }));
  await expect(apiRequest('/a', 'GET')).rejects.toMatchObject({ status: 400, body });
});

test('without an answer the error is in Russian', async () => {
  fakeBackend(() => Promise.reject(new TypeError('Network request failed')));
  expect(await statusOf(apiRequest('/a', 'GET'))).toContain('Нет связи с сервером');
});
