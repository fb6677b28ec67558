import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { Linking } from 'react-native';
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
