import { fakeBackend } from '@test/fakeBackend';
import { press, typeInto } from '@test/gestures';
import { renderInApp } from '@test/render';
import { screen, waitFor } from '@testing-library/react-native';
import { ReportsModuleScreen } from './ReportsModuleScreen';

test('a schedule that was stored without a response is neither asked about nor sent again', async () => {
  let schedules: object[] = [];
  const calls = fakeBackend(({ method, path, body }) => {
    if (method === 'POST') {
      const { recipients, ...schedule } = body as { recipients: string[] };
      schedules = [{ ...schedule, id: '1', recipientsJson: recipients }];
      throw new Error();
    }
    const companies = [{ id: 'c', name: 'Север', roleInCompany: 'owner' }];
    if (path === '/auth/profile') return { body: { currentCompanyId: 'c', companies } };
    return { body: path === '/reports/schedules' ? schedules : [] };
  });
  renderInApp(<ReportsModuleScreen />);
  await screen.findByText('Расписание');
  press('Расписание');
  typeInto('Получатели', 'a@b.ru');
  press('Сохранить расписание');
  await screen.findByText(/получатели: a@b\.ru/);
  await screen.findByText('Сохранить расписание');
  press('Сохранить расписание');
  await waitFor(() => expect(screen.getByLabelText('Получатели').props.value).toBe(''));
  expect(calls.filter(({ method }) => method === 'POST')).toHaveLength(1);
});
