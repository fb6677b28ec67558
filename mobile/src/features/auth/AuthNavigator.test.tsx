import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { publicAdminOrigin } from '@/platform/config';
import { useAuthStore } from '@/session/authStore';
import { AuthNavigator } from './AuthNavigator';
import { AuthRegisterScreen } from './AuthRegisterScreen';
import { openNewAccount } from './openNewAccount';

jest.mock('@/platform/config', () => ({
  ...jest.requireActual('@/platform/config'),
  publicAdminOrigin: jest.fn(() => ''),
}));

const TOKENS = { accessToken: 'access', refreshToken: 'refresh' };

afterEach(() => useAuthStore.getState().clearAuth());

async function signIn(email = ' anna@company.ru ', password = ' secret ') {
  fireEvent.changeText(await screen.findByLabelText('Эл. почта'), email);
  fireEvent.changeText(screen.getByLabelText('Пароль'), password);
  fireEvent.press(screen.getByText('Войти'));
}

test.each([
  [{ message: '' }, 'Не удалось выполнить вход. Проверьте данные и адрес сервера API.'],
  [
    { code: 'AUTH_COMPANY_SELECTION_REQUIRED', companies: [{ roleInCompany: 'owner' }] },
    'У вашей учётной записи несколько компаний. Войдите через веб и выберите компанию.',
  ],
])('a refusal with %j says what to do', async (body, text) => {
  fakeBackend(() => ({ status: 400, body }));
  renderInApp(<AuthNavigator />);
  await signIn();
  expect(await screen.findByText(text)).toBeTruthy();
});

test('the e-mail is sent without the spaces around it, the password as typed', async () => {
  const calls = fakeBackend(() => ({ body: TOKENS }));
  renderInApp(<AuthNavigator />);
  await signIn('   ');
  expect(calls).toEqual([]);
  await signIn();
  await waitFor(() => expect(useAuthStore.getState().accessToken).toBe('access'));
  expect(calls[0]?.body).toEqual({ email: 'anna@company.ru', password: ' secret ' });
});

test('a superadmin is sent to the console and told so by the next sign-in screen', async () => {
  jest.mocked(publicAdminOrigin).mockReturnValue('https://admin.test/');
  const openURL = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  fakeBackend(({ path }) => ({
    body: path === '/auth/profile' ? { user: { id: '1', isSuperadmin: true } } : TOKENS,
  }));
  const first = renderInApp(<AuthNavigator />);
  await signIn();
  await waitFor(() => expect(openURL).toHaveBeenCalledWith('https://admin.test/login'));
  expect(useAuthStore.getState().accessToken).toBeNull();
  first.unmount();
  renderInApp(<AuthNavigator />);
  expect(
    await screen.findByText('Откройте вход в консоли администратора в браузере.'),
  ).toBeTruthy();
});

function fillIn() {
  const fields = {
    'Пароль (не менее 8 символов)': 'short',
    'Повторите пароль': 'short',
    'Ваше имя': ' Анна ',
  };
  fireEvent.changeText(screen.getAllByLabelText('Эл. почта').at(-1), 'anna@company.ru');
  for (const [label, text] of Object.entries(fields)) {
    fireEvent.changeText(screen.getByLabelText(label), text);
  }
}

function agreeAnd(submit: string) {
  fireEvent.press(screen.getByRole('checkbox'));
  fireEvent.press(screen.getByText(submit));
}

test('a company without a name of its own takes that of its founder, and opens first', async () => {
  const calls = fakeBackend(() => ({ body: TOKENS }));
  renderInApp(<AuthNavigator />);
  fireEvent.press(await screen.findByText('Регистрация'));
  fireEvent.changeText(screen.getByLabelText('Название компании'), '  ');
  fillIn();
  fireEvent.press(screen.getByText('Зарегистрировать компанию'));
  expect(calls).toEqual([]);
  agreeAnd('Зарегистрировать компанию');
  await waitFor(() => expect(useAuthStore.getState().accessToken).toBe('access'));
  expect(calls[0]?.body).toMatchObject({ name: 'Анна', companyName: 'Анна', password: 'short' });
  expect(useAuthStore.getState().pendingInitialModuleKey).toBe('company');
});

test.each([
  ['a colleague', 'token', 'Принять приглашение', 'access'],
  ['a founder', '', 'Зарегистрировать компанию', null],
])(
  '%s whose address is not confirmed gets in only with an invitation',
  async (_, inviteToken, submit, token) => {
    fakeBackend(() => ({ body: { ...TOKENS, requiresEmailVerification: true } }));
    const navigation = { replace: jest.fn(), isFocused: () => true };
    const route = { params: { inviteToken } };
    renderInApp(<AuthRegisterScreen navigation={navigation as never} route={route as never} />);
    fillIn();
    agreeAnd(submit);
    await waitFor(() => expect(useAuthStore.getState().accessToken).toBe(token));
    await waitFor(() => expect(navigation.replace).toHaveBeenCalledTimes(token ? 0 : 1));
  },
);

test('a late response leaves the session alone that has begun meanwhile', async () => {
  const { setSession, clearAuth } = useAuthStore.getState();
  await clearAuth();
  const responses: ((tokens: typeof TOKENS) => void)[] = [];
  const response = () => new Promise<typeof TOKENS>((resolve) => responses.push(resolve));
  const opening = openNewAccount(response());
  await setSession({ accessToken: 'other', refreshToken: 'other' });
  responses[0]?.(TOKENS);
  expect(await opening).toBeNull();
  expect(useAuthStore.getState()).toMatchObject({
    accessToken: 'other',
    pendingInitialModuleKey: null,
  });
});
