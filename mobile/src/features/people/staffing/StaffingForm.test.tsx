import { fakeBackend } from '@test/fakeBackend';
import { press } from '@test/gestures';
import { renderInApp } from '@test/render';
import { screen, waitFor } from '@testing-library/react-native';
import { usePeopleDirectory } from '../usePeopleDirectory';
import { StaffingForm } from './StaffingForm';
import { useStaffingForm } from './useStaffingForm';

const OWNER = { currentCompanyId: 'c', companies: [{ id: 'c', roleInCompany: 'owner' }] };
const CONTRACT = { id: 'd', type: 'employment_contract', title: 'Договор', status: 'signed' };

function Form() {
  const s = usePeopleDirectory(true);
  return <StaffingForm s={s} r={useStaffingForm(s)} />;
}

it('asks once before it rewrites a signed contract', async () => {
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    if (path.startsWith('/documents')) return { body: { items: [CONTRACT] } };
    return { body: path.endsWith('profiles') ? [{ userId: 'anna', position: 'Прораб' }] : [] };
  });
  renderInApp(<Form />);
  await screen.findByText('Договор');
  press('Договор');
  await screen.findByText('Прораб');
  press('Прораб');
  press('Применить ТД к сотруднику (из формы)');
  const sent = () => calls.filter(({ method }) => method === 'POST');
  await screen.findByText('Заменить текст?');
  expect(sent()).toEqual([]);
  press('Заменить');
  await waitFor(() => expect(sent()).toMatchObject([{ body: { documentId: 'd' } }]));
});
