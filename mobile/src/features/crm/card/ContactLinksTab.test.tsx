import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useEffect } from 'react';
import { useCrmScreenState } from '../useCrmScreenState';
import { ContactLinksTab } from './ContactLinksTab';

const OWNER = {
  user: { id: 'me' },
  currentCompanyId: 'c',
  companies: [{ id: 'c', name: 'C', roleInCompany: 'owner' }],
};

function Links() {
  const s = useCrmScreenState();
  const { contact, setSelectedContactId } = s;
  useEffect(() => setSelectedContactId('irina'), [setSelectedContactId]);
  return contact ? <ContactLinksTab s={s} contact={contact} /> : null;
}

test('who unlinks one deal after the other creates no counterparty', async () => {
  let dealLinks = ['a', 'b'].map((id) => ({ id, dealId: id, dealName: id }));
  const calls = fakeBackend(({ method, path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    if (method === 'DELETE') dealLinks = dealLinks.slice(1);
    return {
      body: path === '/crm/contacts/irina' ? { id: 'irina', name: 'Ирина', dealLinks } : [],
    };
  });
  const created = () => calls.filter(({ path }) => path.endsWith('/counterparty/create')).length;
  renderInApp(<Links />);
  fireEvent.press((await screen.findAllByText('Отвязать'))[0] as never);
  await waitFor(() => expect(screen.getAllByText('Отвязать')).toHaveLength(1));
  fireEvent.press(screen.getByText('Создать контрагента'));
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(created()).toBe(0);
  await waitFor(() => {
    fireEvent.press(screen.getByText('Создать контрагента'));
    expect(created()).toBe(1);
  });
});
