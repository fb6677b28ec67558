import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { handleTap } from '@/lib/doubleTap';
import * as filePickers from '@/platform/filePickers';
import { usePayrollEntries } from './company/usePayroll';
import { useEmployeeProjects } from './timesheet/useEmployeeProjects';
import { useTimesheet } from './timesheet/useTimesheet';
import { useTimesheetDayEdit } from './timesheet/useTimesheetDayEdit';
import { usePeopleDirectory } from './usePeopleDirectory';
import { usePeopleRestState } from './usePeopleRestState';

const OWNER = {
  user: { id: 'me' },
  currentCompanyId: 'c',
  companies: [{ id: 'c', roleInCompany: 'owner' }],
};
const card = (userId: string, inn: string) => ({
  userId,
  roleInCompany: 'employee',
  user: { email: `${userId}@example.com` },
  payload: { inn, employerLegalEntityId: 'le' },
});
const CARDS = [card('anna', '1111111111'), card('petr', '2222222222')];

let toasts: string[];
beforeEach(() => {
  toasts = recordToasts();
});

type Backend = Parameters<typeof fakeBackend>[0];

/** `special` responds first; where it returns nothing, a working backend does. */
async function openForms(special: (...call: Parameters<Backend>) => unknown = () => undefined) {
  const calls = fakeBackend(async (call) => {
    const response = (await special(call)) as Awaited<ReturnType<Backend>> | undefined;
    if (response) return response;
    const { method, path, body } = call;
    if (path === '/auth/profile') return { body: OWNER };
    if (path.endsWith('/access')) {
      const moduleAccess = { finance: { read: false, write: false } };
      return { body: { userId: path.split('/')[3], roleInCompany: 'employee', moduleAccess } };
    }
    if (method !== 'GET') return { body: { id: 'new', ...(body as object) } };
    return { body: path === '/people/employee-profiles' ? CARDS : [] };
  });
  const { result } = await renderHookInApp(() => {
    const s = usePeopleDirectory(true);
    return {
      ...s,
      ...usePeopleRestState(s),
      ...useTimesheetDayEdit(true),
      ...usePayrollEntries(s),
    };
  });
  await waitFor(() => expect(result.current.employeeProfilesList).toHaveLength(2));
  const run = (step: (r: typeof result.current) => unknown) =>
    act(async () => void step(result.current));
  const edit = async (userId: string) => {
    await run((r) => r.startEmployeeCardEdit(userId));
    await waitFor(() => expect(result.current.areRightsKnown).toBe(true));
  };
  const writes = () => calls.filter(({ method }) => method !== 'GET');
  const inn = () => result.current.cardForm.getValues().newEmployeeInn;
  return { result, run, edit, writes, inn };
}

it('never carries one person’s data to another account', async () => {
  const { run, edit, inn } = await openForms();
  await edit('anna');
  await run((r) => r.cardForm.set({ newEmployeeInn: '3333333333' }));
  await run((r) => r.setNewEmployeeUserId('petr'));
  expect(inn()).toBe('2222222222');

  await edit('');
  expect(inn()).toBe('');
  await run((r) => r.cardForm.set({ newEmployeeInn: '4444444444' }));
  await run((r) => r.setNewEmployeeUserId('petr'));
  expect(inn()).toBe('4444444444');
});

it('sends no rights that were not read', async () => {
  const { run, writes } = await openForms(({ method, path }) =>
    method === 'GET' && path.endsWith('/access') ? { status: 500 } : undefined,
  );
  await run((r) => r.startEmployeeCardEdit('anna'));
  await run((r) => r.setMemberAccessTargetUserId('anna'));
  await run((r) => r.upsertNewEmployeeM.mutate([]));
  await run((r) => r.createInviteM.mutate());
  await run((r) => r.saveMemberAccessM.mutate());
  expect(writes()).toEqual([]);

  await run((r) => r.setEmployeeCardRoleInCompany('admin'));
  await run((r) => r.upsertNewEmployeeM.mutate([]));
  await waitFor(() => expect(writes()[1]?.body).toEqual({ roleInCompany: 'admin' }));
});

it('keeps the stored rights, and leaves a card opened during the save alone', async () => {
  const save = held();
  const { run, edit, writes, inn } = await openForms(
    ({ method }) => method === 'POST' && save.until,
  );
  await edit('anna');
  await run((r) => r.upsertNewEmployeeM.mutate([]));
  await edit('petr');
  await save.release();
  await waitFor(() => expect(toasts).toContain('Карточка, роль и доступы по модулям сохранены'));
  expect(writes()[1]).toMatchObject({
    path: '/people/members/anna/access',
    body: { moduleAccess: { finance: { read: false, write: false } } },
  });
  expect(inn()).toBe('2222222222');
});

it('says that an emptied field stays', async () => {
  const { run, edit } = await openForms(({ method }) => method === 'POST' && { body: CARDS[0] });
  await edit('anna');
  await run((r) => r.cardForm.set({ newEmployeeInn: '' }));
  await run((r) => r.upsertNewEmployeeM.mutate([]));
  await waitFor(() => expect(toasts).toContain('Прежнее значение осталось: ИНН'));
});

it('does not create a unit twice when its holder’s profile was refused', async () => {
  const { run, writes } = await openForms(
    ({ method, path }) => method === 'POST' && path.includes('profiles') && { status: 500 },
  );
  await run((r) => r.staffingForm.set({ staffRoleTitle: 'Прораб', staffUserId: 'anna' }));
  await run((r) => r.upsertStaffingM.mutate());
  await waitFor(() => expect(toasts).toHaveLength(1));
  await run((r) => r.upsertStaffingM.mutate());
  await waitFor(() => expect(writes()[2]?.body).toMatchObject({ id: 'new', title: 'Прораб' }));
});

it('closes only the dialog of the day that was saved', async () => {
  const save = held();
  const { result, run } = await openForms(({ method }) => method === 'PATCH' && save.until);
  const day = (date: string) => ({ userId: 'anna', date, day: undefined, employeeLabel: '' });
  await run((r) => r.openTimesheetDayEdit(day('2025-03-03')));
  await run((r) => r.submitTimesheetEdit());
  await run((r) => r.openTimesheetDayEdit(day('2025-03-04')));
  await save.release();
  await waitFor(() => expect(toasts).toContain('Сохранено'));
  expect(result.current.timesheetEdit?.date).toBe('2025-03-04');
});

it('leaves an employee on one unit when a list from before the assignment arrives late', async () => {
  const units = ['a', 'b', 'c'].map((id) => ({ id, title: id, assignedUserId: null }));
  const [list, position] = [held(), held()];
  let positionsSaved = 0;
  const { result, run } = await openForms(async ({ method, path, body }) => {
    if (method === 'POST' && path.includes('profiles') && ++positionsSaved === 2) {
      await position.until;
    }
    if (!path.includes('staffing-units')) return;
    if (method === 'POST') {
      const unit = units.find(({ id }) => id === (body as { id: string }).id);
      return { body: { ...Object.assign(unit ?? {}, body) } };
    }
    const asRequested = units.map((unit) => ({ ...unit }));
    if (positionsSaved === 1) await list.until;
    return { body: asRequested };
  });
  await waitFor(() => expect(result.current.staffingUnitsList).toHaveLength(3));
  for (const { id } of units) {
    await run((r) => r.assignStaffToUnitM.mutate({ unitId: id, userId: 'anna' }));
    if (id === 'a') await waitFor(() => expect(toasts).toHaveLength(1));
  }
  await waitFor(() => expect(positionsSaved).toBe(2));
  await list.release();
  await position.release();
  await waitFor(() => expect(result.current.assignStaffToUnitM.isPending).toBe(false));
  expect(units.map(({ assignedUserId }) => assignedUserId)).toEqual([null, null, 'anna']);
});

it('keeps a member’s projects beyond the first page', async () => {
  const projects = Array.from({ length: 130 }, (_, index) => ({ id: `p${index}`, name: '' }));
  const calls = fakeBackend(({ path }) => {
    const offset = Number(/offset=(\d+)/.exec(path)?.[1] ?? 0);
    return { body: { items: projects.slice(offset, offset + 100), total: projects.length } };
  });
  const { result } = await renderHookInApp(() => useEmployeeProjects('anna', true));
  await waitFor(() => expect(result.current.projectsForm.isLoaded).toBe(true));
  await act(async () => result.current.toggleEmployeeProject('p0', false));
  await act(() => result.current.patchEmployeeProjectsM.mutateAsync());
  const sent = calls.find(({ method }) => method === 'PATCH')?.body as { projectIds: string[] };
  expect(sent.projectIds.sort()).toEqual(
    projects
      .slice(1)
      .map(({ id }) => id)
      .sort(),
  );
});

it('keeps what was typed while a file was being recognised', async () => {
  const picked = [{ uri: 'file:///a.pdf', name: 'a.pdf' }];
  jest.spyOn(filePickers, 'pickDocuments').mockResolvedValue(picked as never);
  const reading = held();
  const { result, run, writes, inn } = await openForms(async ({ method }) => {
    if (method !== 'POST') return;
    await reading.until;
    return { body: { requisites: { inn: '5555555555', fio: 'Анна Орлова' } } };
  });
  await run((r) => r.ocrAutofillEmployeeM.mutate());
  await waitFor(() => expect(writes()).toHaveLength(1));
  await run((r) => r.cardForm.set({ newEmployeeInn: '3333333333' }));
  await reading.release();
  await waitFor(() => expect(toasts).toContain('Поля заполнены из файла (проверьте)'));
  expect(inn()).toBe('3333333333');
  expect(result.current.cardForm.getValues().newEmployeeFullName).toBe('Анна Орлова');
});

it('books a payroll entry once when the response arrives within a double tap', async () => {
  const { result, run, writes } = await openForms();
  const tapAt = async (time: number) => {
    const clock = jest.spyOn(Date, 'now').mockReturnValue(time);
    const event = { nativeEvent: { pageX: 200, pageY: 500 } } as GestureResponderEvent;
    await run((r) => handleTap(event, () => r.createPayrollEntryM.mutate()));
    clock.mockRestore();
    await waitFor(() => expect(result.current.createPayrollEntryM.isPending).toBe(false));
  };
  await run((r) => r.setPayrollUserId('anna'));
  const start = Date.now();
  await tapAt(start);
  await tapAt(start + 250);
  expect(writes()).toHaveLength(1);
  await tapAt(start + 2000);
  expect(writes()).toHaveLength(2);
});

it('shows the saved rights in a card that was reopened during the save', async () => {
  const save = held();
  let isSaved = false;
  const moduleAccess = { finance: { read: true, write: true } };
  const { result, run, edit } = await openForms(({ method, path }) => {
    if (method === 'POST') return save.until;
    if (!path.endsWith('/access')) return undefined;
    if (method === 'GET') return isSaved && { status: 500 };
    isSaved = true;
    return { body: { userId: 'anna', roleInCompany: 'employee', moduleAccess } };
  });
  await edit('anna');
  await run((r) => r.upsertNewEmployeeM.mutate([]));
  await edit('anna');
  await save.release();
  await waitFor(() =>
    expect(result.current.cardForm.getValues().companyModuleAccessDraft).toMatchObject(
      moduleAccess,
    ),
  );
});

it('keeps the saved hours of a day when the timesheet cannot be refetched', async () => {
  await openForms();
  const { result } = renderHookInApp(() => ({
    ...useTimesheet(usePeopleDirectory(false), true),
    ...useTimesheetDayEdit(true),
  }));
  await waitFor(() => expect(result.current.isTimesheetComplete).toBe(true));
  fakeBackend(({ method }) => (method === 'GET' ? { status: 500 } : {}));
  const date = result.current.timesheetToDate;
  act(() =>
    result.current.openTimesheetDayEdit({
      userId: 'anna',
      date,
      day: undefined,
      employeeLabel: '',
    }),
  );
  act(() => result.current.dayForm.set({ manualHours: '7,5', comment: 'Объект' }));
  await act(() => result.current.patchTimesheetAdjustmentM.mutateAsync('save'));
  expect(result.current.timesheetMatrixRows.map(({ dayMap }) => dayMap.get(date))).toMatchObject([
    { isManual: true, manualHours: 7.5, adjustmentComment: 'Объект' },
    undefined,
  ]);
});
