import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { queryClient } from '@/lib/queryClient';
import { rootNavigationRef } from '@/navigation/rootNavigation';
import { useBankConnections } from './useBankConnections';

test.each(['javascript:alert(1)', 'tel:900', null])(
  'the bank page %s is not opened',
  async (authorizeUrl) => {
    fakeBackend(({ path }) => ({ body: path.includes('authorize-url') ? { authorizeUrl } : [] }));
    const openURL = jest.spyOn(Linking, 'openURL');
    const { result } = renderHookInApp(() => useBankConnections(true));
    act(() => result.current.authorizeM.mutate('bank'));
    await waitFor(() =>
      expect(result.current.authorizeM.error).toBe('Не удалось открыть страницу банка.'),
    );
    expect(openURL).not.toHaveBeenCalled();
  },
);

test('the bank page does not open over the next screen', async () => {
  const response = held();
  const calls = fakeBackend(async ({ path }) => {
    if (!path.includes('authorize-url')) return { body: [] };
    await response.until;
    return { body: { authorizeUrl: 'https://bank.example' } };
  });
  const openURL = jest.spyOn(Linking, 'openURL');
  const { result } = renderHookInApp(() => useBankConnections(true));
  jest.spyOn(rootNavigationRef, 'isReady').mockReturnValue(true);
  const screen = jest.spyOn(rootNavigationRef, 'getCurrentRoute');
  screen.mockReturnValue({ key: 'integrations', name: 'Main' });
  act(() => result.current.authorizeM.mutate('bank'));
  await waitFor(() => expect(calls.some(({ path }) => path.includes('authorize'))).toBe(true));
  screen.mockReturnValue({ key: 'tasks', name: 'Main' });
  await response.release();
  await act(async () => {});
  expect(openURL).not.toHaveBeenCalled();
});

test('operations are refetched after a background sync whose response was lost', async () => {
  fakeBackend(({ method }) => {
    if (method === 'POST') throw new Error();
    return { body: [] };
  });
  queryClient.setQueryData(['moneyOperations'], []);
  const { result } = renderHookInApp(() => useBankConnections(true));
  await act(() => result.current.enqueueM.mutateAsync('bank').catch(() => {}));
  const isStale = () => queryClient.getQueryState(['moneyOperations'])?.isInvalidated;
  await waitFor(() => expect(isStale()).toBe(true), { timeout: 4500 });
});

test.each([false, true])(
  'an account is not saved unseen over one that a colleague has stored, refetched: %s',
  async (isRefetched) => {
    let masked = '40702•••1111';
    const calls = fakeBackend(({ path }) => ({
      body: path.includes('bank-connections')
        ? [{ id: 'bank', metadataJson: { sber: { accountNumberMasked: masked } } }]
        : [],
    }));
    const { result } = renderHookInApp(() => useBankConnections(true));
    await waitFor(() => expect(result.current.connections).toHaveLength(1));
    const save = () => act(() => result.current.saveAccountM.mutateAsync('bank').catch(() => {}));
    const writes = () => calls.filter(({ method }) => method === 'PATCH');
    act(() => result.current.typedAccounts.set({ bank: '40702810138000012222' }));
    masked = '40702•••3333';
    if (isRefetched) await act(() => result.current.connectionsQ.refetch());
    await save();
    expect(result.current.saveAccountM.error).toContain('40702•••3333');
    expect(writes()).toEqual([]);
    await save();
    expect(writes()).toMatchObject([{ body: { sberAccountNumber: '40702810138000012222' } }]);
  },
);
