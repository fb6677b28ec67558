import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { invalidate } from '@/data/invalidate';
import type { CrmRights } from './useCrmRights';
import { useDealFromContact } from './useDealFromContact';

test('a deleted legal entity is no default, and a chosen one is not replaced unseen', async () => {
  let ids = ['a', 'b'];
  fakeBackend(() => ({ body: ids.map((id) => ({ id, name: id })) }));
  const profile = { defaultLegalEntityId: 'a' };
  const rights = { profile, userId: 'me', canCreateDealFromContact: true } as CrmRights;
  const { result } = renderHookInApp(() => useDealFromContact(undefined, rights, async () => {}));
  const expectEntity = (id: string) =>
    waitFor(() => expect(result.current.dealWizardLegalEntityId).toBe(id));
  await expectEntity('a');
  ids = ['b', 'c'];
  await act(() => invalidate('legalEntity'));
  await expectEntity('');
  act(() => result.current.setDealWizardLegalEntityId('c'));
  await expectEntity('c');
  ids = ['b'];
  await act(() => invalidate('legalEntity'));
  await expectEntity('');
});
