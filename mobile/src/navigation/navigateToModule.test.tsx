import { CommonActions } from '@react-navigation/native';
import { QueryObserver } from '@tanstack/react-query';
import { openModuleStack, openScreens } from '@test/moduleStack';
import { act, waitFor } from '@testing-library/react-native';
import { queryClient } from '@/lib/queryClient';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';
import { navigateToModule, returnToTypedText, trimModuleStack } from './navigateToModule';
import { moduleStackOf, rootNavigationRef } from './rootNavigation';

const go = (name: ModuleRouteKey, params?: ModuleRouteParams) =>
  act(() => void navigateToModule(name, params));

test('the focused module opens again only with parameters, the dashboard leads back', () => {
  expect(navigateToModule('tasks')).toBe(false);
  openModuleStack();
  go('tasks');
  go('tasks');
  go('tasks', {});
  expect(openScreens()).toEqual(['dashboard', 'tasks']);

  const params = { highlightTaskId: 't1' };
  go('tasks', params);
  go('money');
  expect(openScreens()).toEqual(['dashboard', 'tasks', ['tasks', params], 'money']);

  go('dashboard');
  expect(openScreens()).toEqual(['dashboard']);
  go('dashboard', { from: '2026-01-01' });
  expect(openScreens()).toHaveLength(2);
});

test('the dashboard also opens where a redirect has left another module as the first', () => {
  openModuleStack();
  const target = moduleStackOf(rootNavigationRef.getRootState())?.key;
  const toTasks = CommonActions.reset({ index: 0, routes: [{ name: 'tasks' }] });
  act(() => rootNavigationRef.dispatch({ ...toTasks, target }));
  go('money');
  go('dashboard');
  expect(openScreens()).toEqual(['dashboard']);
});

test('beyond twenty screens the oldest without typed text go', () => {
  const hasTypedText = (routeKey = '') => routeKey.startsWith('company');
  openModuleStack({ onStateChange: () => trimModuleStack(hasTypedText) });
  go('company');
  for (let i = 0; i < 10; i++) {
    go('tasks');
    go('money');
  }
  const screens = openScreens();
  expect(screens).toHaveLength(20);
  expect(screens.slice(0, 3)).toEqual(['dashboard', 'company', 'tasks']);
  expect(screens.at(-1)).toBe('money');
});

test('closing what pushes have opened leads back to half-typed text of the same module only', () => {
  const close = () =>
    act(() => {
      const hasTypedText = (routeKey = '') => routeKey === typedIn;
      returnToTypedText('tasks', hasTypedText, { withinModule: true });
    });
  openModuleStack();
  go('tasks');
  const typedIn = moduleStackOf(rootNavigationRef.getRootState())?.routes.at(-1)?.key;
  const pushed = { highlightTaskId: 't1' };
  go('tasks', pushed);
  go('tasks', pushed);
  close();
  expect(openScreens()).toEqual(['dashboard', 'tasks']);
  go('money');
  go('tasks', pushed);
  close();
  expect(openScreens()).toEqual(['dashboard', 'tasks', 'money', ['tasks', pushed]]);
});

test('what a push is about is shown where its answer is half typed', () => {
  openModuleStack();
  go('tasks', { highlightTaskId: 't1' });
  const typedIn = moduleStackOf(rootNavigationRef.getRootState())?.routes.at(-1)?.key;
  const hasTypedText = (routeKey = '', recordId = 't1') =>
    routeKey === typedIn && recordId === 't1';
  const returnTo = (name: ModuleRouteKey, recordId: string) => {
    let isShown = false;
    act(() => {
      isShown = returnToTypedText(name, hasTypedText, { recordId });
    });
    return isShown;
  };
  expect(returnTo('tasks', 't1')).toBe(true);
  go('tasks', { highlightTaskId: 't2' });
  expect(returnTo('tasks', 't2')).toBe(false);
  expect(returnTo('crm', 't1')).toBe(false);
  expect(openScreens()).toHaveLength(3);
  expect(returnTo('tasks', 't1')).toBe(true);
  expect(openScreens()).toEqual(['dashboard', ['tasks', { highlightTaskId: 't1' }]]);
});

test('a module with half-typed text is opened where it was left, with fresh lists', async () => {
  const returnTo = (name: ModuleRouteKey, typedIn: string) =>
    act(() => void returnToTypedText(name, (routeKey = '') => routeKey.startsWith(typedIn)));
  openModuleStack();
  go('money');
  go('tasks');
  returnTo('money', 'people');
  returnTo('tasks', 'money');
  expect(openScreens()).toEqual(['dashboard', 'money', 'tasks']);
  const load = jest.fn(async () => []);
  const list = new QueryObserver(queryClient, { queryKey: ['list'], queryFn: load, staleTime: 0 });
  const close = list.subscribe(() => {});
  await waitFor(() => expect(list.getCurrentResult().isSuccess).toBe(true));
  returnTo('money', 'money');
  expect(openScreens()).toEqual(['dashboard', 'money']);
  await waitFor(() => expect(load).toHaveBeenCalledTimes(2));
  close();
});
