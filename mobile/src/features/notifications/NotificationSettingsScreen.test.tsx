import { fakeBackend } from '@test/fakeBackend';
import { flip, press } from '@test/gestures';
import { recordToasts } from '@test/recordToasts';
import { renderInApp } from '@test/render';
import { screen, waitFor } from '@testing-library/react-native';
import { NotificationSettingsScreen } from './NotificationSettingsScreen';

let mockPermission = 'granted';
jest.mock('@/platform/notifications', () => ({
  canReceivePushes: () => true,
  ensureNotificationPermission: async () => mockPermission,
  nativePushToken: async () => 'token',
  installationId: () => 'f00d',
}));

let toasts: string[];
beforeEach(() => {
  mockPermission = 'granted';
  toasts = recordToasts();
});

const STORED = {
  channelFlags: { inApp: true, webPush: true, apns: false },
  eventFlags: { tasks: false, other: true },
  soundFlags: { money: false },
  dndStart: '22:00:00',
  dndEnd: null,
  timezone: 'Europe/Minsk',
};

/** A backend that keeps the preferences, or has none to give. */
async function open({ stored = STORED as object | null, role = 'owner' } = {}) {
  const world = { stored };
  const calls = fakeBackend(({ method, path, body }) => {
    if (path === '/auth/profile') {
      const companies = [{ id: 'c', name: 'Север', roleInCompany: role }];
      return { body: { user: { id: 'u' }, currentCompanyId: 'c', companies } };
    }
    if (path === '/notifications/devices/test') return { body: { sent: 1, failed: 0, skipped: 0 } };
    if (path !== '/notifications/preferences') return {};
    if (method === 'PATCH') world.stored = { ...world.stored, ...(body as object) };
    return world.stored ? { body: world.stored } : { status: 500 };
  });
  renderInApp(<NotificationSettingsScreen />);
  const sent = () => calls.filter(({ method }) => method !== 'GET').map(({ path }) => path);
  return { world, sent };
}

test('saves what was changed and sends the rest back as it came', async () => {
  const { world } = await open();
  await screen.findByText('Типы уведомлений');
  flip('Почта / CRM', false);
  flip('Звук при новых непрочитанных', false);
  // Meanwhile the reminders were silenced elsewhere.
  world.stored = { ...STORED, eventFlags: { tasks: false, other: true, reminders: false } };
  press('Сохранить');
  await waitFor(() => expect(toasts).toEqual(['Сохранено']));
  const others = { ai: true, money: true, integrations: true, communications: true };
  expect(world.stored).toEqual({
    channelFlags: { inApp: true, email: false, webPush: true, fcm: false, apns: false },
    eventFlags: { ...others, tasks: false, mail: false, reminders: false, other: true },
    soundEnabled: false,
    soundFlags: { ...others, tasks: true, mail: true, reminders: true, money: false },
    dndStart: '22:00',
    dndEnd: null,
    timezone: 'Europe/Minsk',
    criticalAlways: false,
  });
});

test('connects the phone before it saves, and saves nothing when that fails', async () => {
  const { world, sent } = await open();
  await screen.findByText('Типы уведомлений');
  mockPermission = 'denied';
  flip('Push на телефон', true);
  press('Сохранить');
  await waitFor(() => expect(toasts).toEqual(['Разрешение на уведомления не выдано']));
  expect(sent()).toEqual([]);
  mockPermission = 'granted';
  press('Подключить push');
  await waitFor(() => expect(toasts[1]).toBe('Push подключён'));
  expect(sent()).toEqual(['/notifications/devices/register', '/notifications/preferences']);
  expect(world.stored).toMatchObject({ channelFlags: { fcm: true, apns: true } });
  press('Тест push');
  await waitFor(() => expect(toasts[2]).toBe('Тест: sent 1, failed 0'));
});

test('offers nothing to save before the preferences are there', async () => {
  const { sent } = await open({ stored: null });
  await screen.findByText('Повторить', {}, { timeout: 5_000 });
  expect(screen.queryByText('Сохранить')).toBeNull();
  expect(screen.queryByText('Подключить push')).toBeNull();
  expect(sent()).toEqual([]);
});

test('null members count as absent', async () => {
  await open({ stored: { channelFlags: null, eventFlags: null, soundFlags: null } });
  expect((await screen.findByLabelText('Email уведомления')).props.value).toBe(false);
});

test('a viewer changes nothing', async () => {
  const { sent } = await open({ role: 'viewer' });
  await screen.findByText('Только просмотр');
  expect(screen.getByLabelText('Задачи').props.disabled).toBe(true);
  for (const name of ['Сохранить', 'Подключить push', 'Отключить push', 'Тест push', 'Омск']) {
    press(name);
  }
  expect(screen.getByLabelText('Сохранить')).toBeDisabled();
  expect(sent()).toEqual([]);
});
