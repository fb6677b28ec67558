import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { CompanyTelephonySettingsMobile } from './CompanyTelephonySettingsMobile';

test('provisions the chosen number, but not one that is no longer on offer', async () => {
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
    { setDefault: true },
  ]);
  expect(calls.filter(({ path }) => path.endsWith('/available'))).toHaveLength(2);
});
