import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import type { CrmContactDetail } from '@/api/crmApi';
import { invalidate } from '@/data/invalidate';
import type { CrmRights } from './useCrmRights';
import { useDealFromContact } from './useDealFromContact';

test('a deleted legal entity is neither the default nor the choice for the next deal', async () => {
  let ids = ['a', 'b'];
  const contact = { id: 'k', name: 'Кофейня' } as CrmContactDetail;
  fakeBackend(({ path }) => {
    if (path === '/crm/contacts/k') return { body: contact };
    if (path.startsWith('/money/counterparties')) return { body: [contact] };
    return { body: ids.map((id) => ({ id, name: id })) };
  });
  const profile = { defaultLegalEntityId: 'a' };
  const rights = { profile, userId: 'me', canCreateDealFromContact: true } as CrmRights;
  const { result } = renderHookInApp(() =>
    useDealFromContact(
      contact,
      rights,
      async () => {},
      async () => {},
    ),
  );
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
  await expectEntity('b');
});
