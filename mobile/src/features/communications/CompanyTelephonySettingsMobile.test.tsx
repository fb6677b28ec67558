import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { deviceRemove } from '@/platform/deviceStorage';
import { CompanyTelephonySettingsMobile } from './CompanyTelephonySettingsMobile';

beforeEach(() => deviceRemove('cs:company-telephony'));

test('provisions the chosen number, and no other once it is no longer on offer', async () => {
  let offer = [{ e164: '+71' }, { e164: '+72' }];
  const calls = fakeBackend(({ path }) => ({ body: path.endsWith('/available') ? offer : {} }));
  renderInApp(<CompanyTelephonySettingsMobile />);
  const press = async (text: string) => fireEvent.press(await screen.findByText(text));
  fireEvent.press(await screen.findByRole('button', { name: 'Корпоративная телефония' }));

  for (const text of ['Доступные номера', '+71', 'Подключить номер', 'OK', '+72'])
    await press(text);
  offer = [{ e164: '+73' }];
  await press('Доступные номера');
  await screen.findByText('+73');
  for (const text of ['Подключить номер', 'OK']) await press(text);

  expect(calls.filter(({ method }) => method === 'POST').map(({ body }) => body)).toEqual([
    { e164: '+71', setDefault: true },
    { e164: '+72', setDefault: true },
  ]);
  expect(calls.filter(({ path }) => path.endsWith('/available'))).toHaveLength(2);
});

test('telephony that was just enabled is not offered again when the refetch fails', async () => {
  let isDown = false;
  fakeBackend(({ path }) =>
    path === '/telephony/settings' && !isDown
      ? { body: { entitlement: { status: 'disabled', minutesUsed: 0 }, lines: [] } }
      : { status: 500 },
  );
  renderInApp(<CompanyTelephonySettingsMobile />);
  fireEvent.press(await screen.findByRole('button', { name: 'Корпоративная телефония' }));
  await screen.findByText(/^Статус: disabled/);
  const enable = screen.getByRole('button', { name: 'Включить телефонию' });
  fireEvent.press(enable);
  isDown = true;
  await screen.findByText('Телефония включена');
  expect(screen.getByText(/^Статус: active/)).toBeOnTheScreen();
  expect(enable).toBeDisabled();
});
