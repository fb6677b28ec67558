import { fakeBackend } from '@test/fakeBackend';
import { press } from '@test/gestures';
import { held } from '@test/held';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp, renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { usePeopleDirectory } from '../usePeopleDirectory';
import { PayrollSection } from './PayrollSection';
import { ALL_EMPLOYEES, usePayrollEntries, usePayrollRegister } from './usePayroll';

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
  expect(screen.getByRole('button', { name: 'Добавить начисление/выплату' })).toBeDisabled();
});

it('books the next entry for whom was tapped while the last one was being added', async () => {
  const adding = held();
  const calls = fakeBackend(async ({ method, path }) => {
    if (path === '/auth/profile') return { body: OWNER };
    if (method === 'POST') await adding.until;
    return { body: [] };
  });
  const added = () => calls.flatMap(({ method, body }) => (method === 'POST' ? [body] : []));
  const { result } = renderHookInApp(() => usePayrollEntries(usePeopleDirectory(false)));
  act(() => result.current.payrollChoices.set({ payrollUserId: 'anna' }));
  act(() => result.current.addPayrollEntry());
  await waitFor(() => expect(added()).toHaveLength(1));
  act(() => result.current.payrollChoices.set({ payrollUserId: 'boris', payrollType: 'payment' }));
  await adding.release();
  await waitFor(() => expect(result.current.payrollUserId).toBe('boris'));
  act(() => result.current.addPayrollEntry());
  await waitFor(() =>
    expect(added()).toMatchObject([
      { userId: 'anna', type: 'accrual' },
      { userId: 'boris', type: 'payment' },
    ]),
  );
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
  await waitFor(() => expect(toasts).toEqual(['Список сотрудников ещё не загружен']));
  expect(calls.filter(({ path }) => path.includes('payroll-register'))).toEqual([]);
});
