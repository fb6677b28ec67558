import { fakeBackend } from '@test/fakeBackend';
import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';
import { Linking } from 'react-native';
import { queryClient } from '@/lib/queryClient';
import { deviceSet } from '@/platform/deviceStorage';
import { launchLink } from '@/platform/launchLink';
import { useAdvisorUiStore } from '@/stores/advisorUiStore';
import { useLegalEntityFilterStore } from '@/stores/legalEntityFilterStore';
import { systemAlert, useAlerts } from '@/toast/systemAlert';
import { useAuthStore } from './authStore';
import { dropDataWhenSessionChanges } from './dropSessionData';
import {
  loadPersistedNavigationState,
  savePersistedNavigationState,
} from './navigationPersistence';
import { restoreSession } from './restoreSession';
import { PROFILE_KEY } from './useAuthProfile';

const session = () => useAuthStore.getState();
const tokens = { accessToken: 'a1', refreshToken: 'r1' };

beforeEach(() => session().setSession(tokens));

test('a session outlives the app, and its end leaves nothing on the device', async () => {
  useAuthStore.setState({ accessToken: null, refreshToken: null, loading: true });
  await session().hydrate();
  expect(session()).toMatchObject({ ...tokens, loading: false });

  await savePersistedNavigationState({ routes: [] });
  session().setPendingInitialModuleKey('company');
  await session().clearAuth();
  expect(session()).toMatchObject({
    accessToken: null,
    refreshToken: null,
    pendingInitialModuleKey: null,
  });
  expect(await getItemAsync('mobile-access-token')).toBeNull();
  expect(await getItemAsync('mobile-refresh-token')).toBeNull();
  expect(await loadPersistedNavigationState()).toBeUndefined();
});

test('a refresh token alone signs nobody in, and the next user starts without these screens', async () => {
  await savePersistedNavigationState({ routes: [] });
  await session().setAccessToken(null);
  await session().hydrate();
  expect(session()).toMatchObject({ accessToken: null, refreshToken: 'r1' });
  expect(await loadPersistedNavigationState()).toBeUndefined();
});

test('a keystore that can’t be read leads to the sign-in screen', async () => {
  useAuthStore.setState({ loading: true });
  jest.mocked(getItemAsync).mockRejectedValueOnce(new Error('keystore'));
  await session().hydrate();
  expect(session()).toMatchObject({ accessToken: null, loading: false });
});

test('the first screen renders with the profile, but does not wait for it for long', async () => {
  fakeBackend(() => ({ body: { user: { id: 'u1' } } }));
  await restoreSession();
  expect(queryClient.getQueryData(PROFILE_KEY)).toEqual({ user: { id: 'u1' } });

  queryClient.clear();
  fakeBackend(() => new Promise(() => {}));
  await restoreSession();
  expect(queryClient.getQueryData(PROFILE_KEY)).toBeUndefined();
  queryClient.clear();
});

test('a launch link opens before the stored session, and never again after a sign-out', async () => {
  jest.spyOn(Linking, 'getInitialURL').mockResolvedValue('tavrix://verify-email?token=other');
  useAuthStore.setState({ accessToken: null, refreshToken: null, loading: true });
  const stop = dropDataWhenSessionChanges();
  await restoreSession();
  expect(session().accessToken).toBeNull();
  expect(await launchLink()).toContain('verify-email');

  await session().hydrate();
  expect(session()).toMatchObject(tokens);
  await session().clearAuth();
  expect(launchLink()).toBeNull();
  stop();
});

test('tokens that could not be stored are not used either', async () => {
  jest.mocked(setItemAsync).mockRejectedValueOnce(new Error('keystore'));
  await expect(session().setSession({ accessToken: 'a2', refreshToken: 'r2' })).rejects.toThrow();
  jest.mocked(deleteItemAsync).mockRejectedValueOnce(new Error('keystore'));
  await expect(session().clearAuth()).rejects.toThrow();
  expect(session()).toMatchObject(tokens);
});

test('saved screens that are no JSON count as none', async () => {
  await deviceSet('mobile-nav-state-v1', '{"routes":');
  expect(await loadPersistedNavigationState()).toBeUndefined();
});

test.each([
  ['a sign-out', () => session().clearAuth(), true],
  ['a sign-in', () => session().setSession({ accessToken: 'b1', refreshToken: 's1' }), true],
  ['a company switch', () => session().setAccessToken('a2'), true],
  [
    'a renewal',
    () =>
      session().renewSession(
        { accessToken: 'a2', refreshToken: 'r2' },
        { ...tokens, sessionNumber: session().sessionNumber },
      ),
    false,
  ],
])('%s drops what belongs to the session: %s', async (_, change, drops) => {
  const stopWatching = dropDataWhenSessionChanges();
  queryClient.setQueryData(['tasks'], ['Секретная задача']);
  useLegalEntityFilterStore.getState().setLegalEntityId('le1');
  useAdvisorUiStore.getState().setUiEntityContext({ id: 't1', type: 'task' });
  systemAlert('Удалить задачу?');
  await change();
  const left = [
    queryClient.getQueryData(['tasks']),
    useLegalEntityFilterStore.getState().legalEntityId,
    useLegalEntityFilterStore.getState().touched,
    useAdvisorUiStore.getState().selectedEntityId,
    useAlerts.getState().alerts.length,
  ];
  expect(left).toEqual(
    drops ? [undefined, '', false, null, 0] : [['Секретная задача'], 'le1', true, 't1', 1],
  );
  stopWatching();
  queryClient.clear();
});
