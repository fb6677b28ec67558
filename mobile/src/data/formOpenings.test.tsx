import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { held } from '@test/held';
import { act, render, renderHook, waitFor } from '@testing-library/react-native';
import { type PropsWithChildren, useEffect } from 'react';
import { NoResponseError } from '@/lib/http';
import { useAuthStore } from '@/session/authStore';
import { dropDataWhenSessionChanges } from '@/session/dropSessionData';
import { resetSessionStores } from '@/session/sessionStore';
import type { RecordName } from './keyFamilies';
import { useAction } from './useAction';
import { useRecordForm } from './useRecordForm';
import { writeInTurn } from './writes';

afterEach(resetSessionStores);

const EMPTY = { name: '', phone: '' };
const ANNA = { name: 'Анна', phone: '1' };
const all = (fields: typeof EMPTY) => fields;
const lost = () => Promise.reject(new NoResponseError('PATCH'));

/** One more opening of the same card, as when a push leads to it. */
function open() {
  const { result, rerender, unmount } = renderHook(
    ({ data }: { data: typeof ANNA }) =>
      useRecordForm({
        record: ['employee', 'a'],
        query: { data, dataUpdatedAt: 1 },
        toFields: all,
        empty: EMPTY,
      }),
    { initialProps: { data: ANNA } },
  );
  return {
    form: () => result.current,
    type: (patch: Partial<typeof EMPTY>) => act(() => result.current.set(patch)),
    arrives: (patch: Partial<typeof EMPTY>) => rerender({ data: { ...ANNA, ...patch } }),
    unmount,
  };
}

test('a second opening of the card that closes during a save leaves the text of the first', async () => {
  const { form, type } = open();
  type({ name: 'Аня' });
  const answer = held();
  const saving = form().saveChanges(all, () => answer.until);
  type({ phone: '2' });
  open().unmount();
  expect(form().getValues().phone).toBe('2');
  await answer.release();
  await act(() => saving);
});

test('text typed during a save is back when its card closed behind a waiting one', async () => {
  const { form, type, unmount } = open();
  type({ name: 'Аня' });
  const [first, second] = [held(), held()];
  const saving = [
    writeInTurn(['employee', 'a'], () => form().saveChanges(all, () => first.until)),
    writeInTurn(['employee', 'a'], () => second.until),
  ];
  type({ phone: '2' });
  unmount();
  await first.release();
  await second.release();
  await act(() => Promise.all(saving));
  expect(open().form().getValues().phone).toBe('2');
});

test('closing an untouched opening keeps what another one has lost', async () => {
  const [first, second] = [open(), open()];
  second.type({ name: 'Аня' });
  const answer = held();
  const saving = second
    .form()
    .saveChanges(all, () => answer.until.then(lost))
    .catch(() => {});
  second.unmount();
  await answer.release();
  await act(() => saving);
  first.unmount();
  expect(open().form().getValues().name).toBe('Аня');
});

test('what an upper opening has lost is there when the lower one shows the record again', async () => {
  const lower = renderHook(
    ({ id }: { id: string }) =>
      useRecordForm({
        record: ['employee', id],
        query: { data: id ? ANNA : undefined, dataUpdatedAt: 1 },
        toFields: all,
        empty: EMPTY,
      }),
    { initialProps: { id: 'a' } },
  );
  lower.rerender({ id: '' });
  const upper = open();
  upper.type({ name: 'Аня' });
  await act(() =>
    upper
      .form()
      .saveChanges(all, lost)
      .catch(() => {}),
  );
  upper.unmount();
  lower.rerender({ id: 'a' });
  expect(lower.result.current.getValues().name).toBe('Аня');
});

test('a save in one opening leaves another field that the other one could not save', async () => {
  const [lower, upper] = [open(), open()];
  upper.type({ name: 'Аня' });
  const refused = () => Promise.reject(new Error());
  const refusal = upper
    .form()
    .saveChanges(all, refused)
    .catch(() => {});
  upper.unmount();
  await act(() => refusal);
  lower.type({ phone: '2' });
  await act(() => lower.form().saveChanges(all, async () => {}));
  lower.unmount();
  expect(open().form().getValues().name).toBe('Аня');
});

/** One more opening on a screen of its own. */
const openScreen = (record: RecordName, save: (fields: typeof EMPTY) => Promise<void>) =>
  renderHook(
    () => {
      const form = useRecordForm({ record, empty: EMPTY });
      return { form, saveM: useAction(() => form.submit(save), { record }) };
    },
    {
      wrapper: ({ children }: PropsWithChildren) => (
        <NavigationContext value={{ isFocused: () => true } as never}>{children}</NavigationContext>
      ),
    },
  );

test('a save that another screen has started is not taken for one’s own', async () => {
  const answer = held();
  const save = () => answer.until.then(() => Promise.reject(new Error()));
  const openCard = () => openScreen(['employee', 'a'], save);
  const [lower, upper] = [openCard(), openCard()];
  act(() => upper.result.current.form.set({ name: 'Аня' }));
  act(() => upper.result.current.saveM.mutate());
  act(() => lower.result.current.form.set({ phone: '2' }));
  expect(lower.result.current.form.hasUnsent()).toBe(true);
  act(() => lower.result.current.form.reset());
  upper.unmount();
  lower.unmount();
  await answer.release();
  expect(openCard().result.current.form.getValues().name).toBe('Аня');
});

test('a creation that waits is sent as it was typed, also when it is looked at meanwhile', async () => {
  const answer = held();
  const sent: string[] = [];
  const create = ({ name }: typeof EMPTY) => {
    sent.push(name);
    return answer.until;
  };
  const openForm = () => openScreen(['counterparty'], create);
  const [lower, upper] = [openForm(), openForm()];
  for (const [{ result }, name] of [[lower, 'Зерно'] as const, [upper, 'Мельница'] as const]) {
    act(() => result.current.form.set({ name }));
    act(() => result.current.saveM.mutate());
  }
  upper.unmount();
  const next = openForm();
  expect(next.result.current.form.getValues().name).toBe('Мельница');
  expect(next.result.current.form.hasUnsent()).toBe(false);
  next.unmount();
  await answer.release();
  await waitFor(() => expect(sent).toEqual(['Зерно', 'Мельница']));
});

test('a retry that fails before it sends anything does not forget the lost save', async () => {
  const { form, type, arrives } = open();
  type({ name: 'Аня' });
  const read = () => Promise.reject(new NoResponseError('GET'));
  for (const options of [{}, { read }]) {
    await act(() =>
      form()
        .saveChanges(all, lost, options)
        .catch(() => {}),
    );
  }
  // The first try was stored, and a colleague has changed the name since.
  arrives({ name: 'Анна Петровна' });
  expect(form().getChanges()).toEqual({});
});

test.each([
  ['has arrived', { name: 'Аня' }],
  ['is still under way', { phone: '5' }],
])('what is typed back stays when the record is polled while its save %s', async (_, polled) => {
  const { form, type, arrives } = open();
  type({ name: 'Аня' });
  const answer = held();
  const saving = form().saveChanges(all, () => answer.until);
  type({ name: 'Анна' });
  arrives(polled);
  await answer.release();
  await act(() => saving);
  expect(form().getValues()).toEqual({ ...ANNA, ...polled, name: 'Анна' });
  arrives({ ...polled, name: 'Аня' });
  expect(form().getChanges()).toEqual({ name: 'Анна' });
});

test('a tick that was lost with its save is still there when the next one has been set', async () => {
  const { result, rerender } = renderHook(
    ({ data }: { data: { ticks: string[]; name: string } }) =>
      useRecordForm({
        record: ['project', 'a'],
        query: { data, dataUpdatedAt: 1 },
        toFields: (project) => project,
        empty: { ticks: [] as string[], name: '' },
      }),
    { initialProps: { data: { ticks: ['x'], name: 'Дом' } } },
  );
  act(() => result.current.set({ ticks: ['x', 'y'] }));
  await act(() => result.current.saveChanges((fields) => fields, lost).catch(() => {}));
  act(() => result.current.set({ ticks: ['x', 'y', 'z'] }));
  rerender({ data: { ticks: ['x'], name: 'Дача' } });
  expect(result.current.getChanges()).toEqual({ ticks: ['x', 'y', 'z'] });
});

test('what was given up after a lost save leaves a colleague’s next change alone', async () => {
  const { form, type, arrives } = open();
  type({ name: 'Аня' });
  await act(() =>
    form()
      .saveChanges(all, lost)
      .catch(() => {}),
  );
  type({ name: 'Анна' });
  arrives({ phone: '2' });
  arrives({ name: 'Анна Петровна' });
  expect(form().getChanges()).toEqual({});
});

test.each<{ record: RecordName; others?: RecordName[] }>([
  { record: ['document'] },
  { record: ['deal', 'a'], others: [['document']] },
])('a creation that waits behind $record is locked', async ({ record, others }) => {
  const scans = held();
  const earlier = writeInTurn(record, () => scans.until, { others });
  const { result } = renderHook(() => useRecordForm({ record: ['document'], empty: EMPTY }));
  const form = result.current;
  const sent: string[] = [];
  act(() => form.set({ name: 'Договор А' }));
  const send = async ({ name }: typeof EMPTY) => void sent.push(name);
  const creating = writeInTurn(['document'], () => form.submit(send));
  act(() => form.set({ name: 'Договор Б' }));
  await scans.release();
  await act(() => Promise.all([earlier, creating]));
  expect(sent).toEqual(['Договор А']);
});

const useClientForm = () => useRecordForm({ record: ['counterparty'], empty: EMPTY });
let clientForm = {} as ReturnType<typeof useClientForm>;
function NewClient() {
  const form = useClientForm();
  useEffect(() => {
    clientForm = form;
  });
  return null;
}
test('new records in two openings keep their lost texts apart', async () => {
  const openClients = () => renderHook(useClientForm);
  const create = (
    { result }: ReturnType<typeof openClients>,
    name: string,
    send: () => Promise<unknown> = lost,
  ) => {
    act(() => result.current.set({ name }));
    return act(() => result.current.submit(send).catch(() => {}));
  };
  const lower = openClients();
  await create(lower, 'Зерно');
  const upper = openClients();
  expect(upper.result.current.getValues().name).toBe('');
  await create(upper, 'Мельница', async () => {});
  expect(lower.result.current.isUnanswered()).toBe(true);
  await create(upper, 'Мельница');
  upper.unmount();
  await create(lower, 'Зерно', async () => {});
  lower.unmount();
  const next = openClients().result.current;
  expect(next.getValues().name).toBe('Мельница');
  expect(next.isUnanswered()).toBe(true);
});

test('a half-typed record goes on in the next opening of its module, unless a link begins another', async () => {
  const openTasks = (params?: object) =>
    renderHook(() => useRecordForm({ record: ['task'], empty: EMPTY, isContinued: true }), {
      wrapper: ({ children }: PropsWithChildren) => (
        <NavigationRouteContext value={{ key: 'tasks-1', name: 'tasks', params }}>
          {children}
        </NavigationRouteContext>
      ),
    });
  const lower = openTasks();
  act(() => lower.result.current.set({ name: 'Смета' }));
  expect(openTasks({ projectId: 'roof' }).result.current.getValues()).toEqual(EMPTY);
  const upper = openTasks();
  expect(upper.result.current.getValues().name).toBe('Смета');
  upper.unmount();
  expect(lower.result.current.getValues().name).toBe('Смета');
  const next = openTasks().result;
  await act(() => next.current.submit(async () => {}));
  expect(lower.result.current.getValues()).toEqual(EMPTY);
  // What stays chosen for the next record is no half-typed one.
  act(() => lower.result.current.set({ name: 'Смета', phone: '1' }));
  await act(() => lower.result.current.submit(async () => {}, { clear: ['name'] }));
  expect(openTasks().result.current.getValues()).toEqual(EMPTY);
  // One that is still being created is shown: on a slow line it would be typed and created again.
  act(() => lower.result.current.set({ name: 'Забор' }));
  const answer = held();
  const sending = lower.result.current.submit(() => answer.until);
  expect(openTasks().result.current.getValues().name).toBe('Забор');
  await answer.release();
  await act(() => sending);
});

test('a refused row is there after the list was left while another row was being saved', async () => {
  const openRows = () =>
    renderHook(() =>
      useRecordForm({ record: ['warehouse', 'names'], empty: {} as Record<string, string> }),
    );
  const { result, unmount } = openRows();
  act(() => result.current.set({ a: 'Первый', b: 'Второй' }));
  const [one, two] = [held(), held()];
  const refused = () => Promise.reject(new Error());
  const saving = [
    result.current.submit(() => one.until.then(refused), { only: ['a'] }).catch(() => {}),
    result.current.submit(() => two.until, { only: ['b'] }),
  ];
  unmount();
  await one.release();
  await two.release();
  await act(() => Promise.all(saving));
  expect(openRows().result.current.getValues()).toEqual({ a: 'Первый' });
});

/** Each session has screens of its own. */
const App = () => <NewClient key={useAuthStore((state) => state.sessionNumber)} />;

test('a lost text does not appear in the company that the user switches to', async () => {
  const stop = dropDataWhenSessionChanges();
  useAuthStore.setState({ accessToken: 'a', sessionNumber: 1 });
  render(<App />);
  act(() => clientForm.set({ name: 'Клиент первой компании' }));
  await act(() => clientForm.submit(lost).catch(() => {}));
  await act(async () => useAuthStore.setState({ accessToken: 'b', sessionNumber: 2 }));
  expect(renderHook(useClientForm).result.current.getValues()).toEqual(EMPTY);
  stop();
});
