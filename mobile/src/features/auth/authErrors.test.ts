import { ApiRequestError } from '@/lib/apiClient';
import { type AuthApiErrorInfo, formatSelfRegisterError, parseAuthApiError } from './authErrors';

const URL = 'https://api.test/auth/mobile/login';
const refusal = (body: unknown) =>
  new ApiRequestError(400, '/auth/mobile/login', URL, 'POST', body);
const OWN_TEXT = `API request failed: 400 POST ${URL}`;
const UNKNOWN = 'Запрос не выполнен';

describe('what a failure says', () => {
  test.each<[string, unknown, AuthApiErrorInfo]>([
    ['the parsed body', refusal({ code: 'X', message: 'Нет' }), { code: 'X', message: 'Нет' }],
    ['a body as text', refusal('{"code":"X","message":"Нет"}'), { code: 'X', message: 'Нет' }],
    ['several texts: the first', refusal({ message: ['Один', 'Два'] }), { message: 'Один' }],
    ['an empty list', refusal({ message: [] }), { message: UNKNOWN }],
    ['an empty text stays empty', refusal({ message: '' }), { message: '' }],
    ['a code alone', refusal({ code: 'X' }), { code: 'X', message: UNKNOWN }],
    ['a web page', refusal('<html></html>'), { message: OWN_TEXT }],
    ['no record', refusal('[1]'), { message: OWN_TEXT }],
    ['no body', refusal(null), { message: OWN_TEXT }],
    ['a failed connection', new TypeError('Failed to fetch'), { message: 'Failed to fetch' }],
    ['an error without a text', new Error(), { message: UNKNOWN }],
    ['something else that was thrown', 'упало', { message: UNKNOWN }],
    [
      'companies to choose from',
      refusal({
        message: 'Выберите',
        companies: [{ companyId: 7, roleInCompany: 'owner' }, 'x', { roleInCompany: 'admin' }],
      }),
      { message: 'Выберите', companies: [{ companyId: '7', roleInCompany: 'owner' }] },
    ],
    [
      'companies without an id',
      refusal({ message: 'Выберите', companies: [{ roleInCompany: 'owner' }] }),
      { message: 'Выберите' },
    ],
    [
      'what to do next',
      refusal({ message: 'Занят', nextAction: { code: 'LOGIN', message: 5 } }),
      { message: 'Занят', nextAction: { code: 'LOGIN' } },
    ],
    ['nothing to do', refusal({ message: 'Занят', nextAction: { code: 5 } }), { message: 'Занят' }],
  ])('%s', (_, error, expected) => {
    expect(parseAuthApiError(error)).toEqual(expected);
  });
});

test.each<[AuthApiErrorInfo, string]>([
  [{ code: 'OTHER', message: 'Слабый пароль' }, 'Слабый пароль'],
  [
    { code: 'AUTH_EMAIL_EXISTS', message: '', nextAction: { code: 'ACCEPT_INVITATION' } },
    'Email уже зарегистрирован. Войдите в существующий аккаунт и примите приглашение.',
  ],
  [
    { code: 'AUTH_EMAIL_EXISTS', message: '' },
    'Email уже зарегистрирован. Войдите в существующий аккаунт или восстановите пароль.',
  ],
])('sign-up explains %j', (info, text) => {
  expect(formatSelfRegisterError(info)).toBe(text);
});
