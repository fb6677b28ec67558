import { fakeBackend } from '@test/fakeBackend';
import { press } from '@test/gestures';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp, renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { usePeopleDirectory } from '../usePeopleDirectory';
import { PayrollSection } from './PayrollSection';
import { ALL_EMPLOYEES, usePayrollRegister } from './usePayroll';

const OWNER = {
  user: { id: 'me' },
  currentCompanyId: 'c',
  companies: [{ id: 'c', roleInCompany: 'owner' }],
};

const Payroll = () => <PayrollSection s={usePeopleDirectory(false)} />;

it('says that the entries are outdated when their refetch fails after a booking', async () => {
  let isBooked = false;
  fakeBackend(({ method, path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    if (path.endsWith('profiles')) return { body: [{ userId: 'anna', user: { name: 'Анна' } }] };
    if (!path.includes('payroll')) return { body: [] };
    if (method === 'POST') isBooked = true;
    else if (isBooked) return { status: 500 };
    return { body: [{ id: 'old', type: 'accrual', comment: 'За апрель' }] };
  });
  renderInApp(<Payroll />);
  fireEvent.press(await screen.findByRole('button', { expanded: false }));
  fireEvent.press((await screen.findAllByText('Анна'))[0]);
  await screen.findByText('За апрель');
  press('Добавить начисление/выплату');
  expect(await screen.findByText('Повторить')).toBeOnTheScreen();
  expect(screen.getByText('За апрель')).toBeOnTheScreen();
});

it('exports no register of all employees before it knows them', async () => {
  const toasts = recordToasts();
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    return path.endsWith('profiles') ? { status: 500 } : { body: [] };
  });
  const { result } = renderHookInApp(() => usePayrollRegister(usePeopleDirectory(false)));
  act(() => result.current.setPayrollReportScope(ALL_EMPLOYEES));
  act(() => result.current.exportPayrollM.mutate('csv'));
  await waitFor(() => expect(toasts).toEqual(['Не удалось обновить список сотрудников']));
  expect(calls.filter(({ path }) => path.includes('payroll-register'))).toEqual([]);
});

it('exports the register of all employees with one who has joined since', async () => {
  const employees = [{ userId: 'anna' }, { userId: '' }];
  let isDown = false;
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    if (isDown && path.endsWith('profiles')) return { status: 500 };
    return { body: path.endsWith('profiles') ? [...employees] : [] };
  });
  const { result } = renderHookInApp(() => usePayrollRegister(usePeopleDirectory(false)));
  act(() => result.current.setPayrollReportScope(ALL_EMPLOYEES));
  await waitFor(() => expect(result.current.payrollReportRowsQ.isSuccess).toBe(true));
  employees.push({ userId: 'boris' });
  act(() => result.current.exportPayrollM.mutate('csv'));
  await waitFor(() =>
    expect(calls.map(({ path }) => path)).toContainEqual(
      expect.stringContaining('userIds=anna%2Cboris'),
    ),
  );
  // The list as last shown may lack somebody.
  isDown = true;
  const exports = () => calls.filter(({ path }) => path.includes('userIds=anna%2Cboris')).length;
  await waitFor(() => expect(result.current.exportPayrollM.isPending).toBe(false));
  const before = exports();
  act(() => result.current.exportPayrollM.mutate('csv'));
  await waitFor(() => expect(result.current.exportPayrollM.error).toBeTruthy());
  expect(exports()).toBe(before);
});
