import { act, renderHook } from '@testing-library/react-native';
import { useFormChanged, useFormValue, useRecordForm } from './useRecordForm';

const EMPTY = { name: '', phone: '', password: '' };
type Props = { id: string; data?: { name: string; phone: string }; dataUpdatedAt: number };

const ANNA: Props = { id: 'a', data: { name: 'Анна', phone: '1' }, dataUpdatedAt: 1 };

function open(initialProps: Props) {
  const { result, rerender } = renderHook(
    ({ id, data, dataUpdatedAt }: Props) => {
      const form = useRecordForm({
        key: id,
        query: { data, dataUpdatedAt },
        toFields: (person) => ({ ...EMPTY, ...person }),
        empty: EMPTY,
      });
      return { form, isChanged: useFormChanged(form) };
    },
    { initialProps },
  );
  return {
    result,
    rerender,
    values: () => Object.values(result.current.form.getValues()),
    type: (patch: Partial<typeof EMPTY>) => act(() => result.current.form.set(patch)),
    startSave: () => {
      let end = () => {};
      const saving = result.current.form.submit(
        () => new Promise<void>((resolve) => (end = resolve)),
        { clear: ['password'] },
      );
      return () =>
        act(() => {
          end();
          return saving;
        });
    },
  };
}

test('nothing is sent before the record has loaded, and it fills only untouched fields', async () => {
  const { result, rerender, values, type } = open({ id: 'a', dataUpdatedAt: 0 });
  const send = jest.fn();
  type({ phone: '2' });
  await expect(result.current.form.submit(send)).rejects.toThrow();
  expect(send).not.toHaveBeenCalled();
  rerender(ANNA);
  expect(values()).toEqual(['Анна', '2', '']);
  type({ phone: '1' });
  expect(result.current.isChanged).toBe(false);
});

test('what was saved shows until a newer response; what was typed meanwhile stays', async () => {
  const { rerender, values, type, startSave } = open(ANNA);
  type({ name: ' Аня', phone: '2', password: 'secret' });
  const finish = startSave();
  type({ phone: '1' });
  await finish();
  expect(values()).toEqual([' Аня', '1', '']);
  rerender({ id: 'a', data: { name: 'Аня', phone: '2' }, dataUpdatedAt: Date.now() + 1 });
  expect(values()).toEqual(['Аня', '1', '']);
});

test('edits and a late save stay with their own record', async () => {
  const { rerender, values, type, startSave } = open(ANNA);
  type({ name: 'Аня' });
  const finish = startSave();
  type({ phone: 'unsaved' });
  rerender({ id: 'b', data: { name: 'Борис', phone: '3' }, dataUpdatedAt: 1 });
  expect(values()).toEqual(['Борис', '3', '']);
  type({ name: 'Аня' });
  await finish();
  expect(values()).toEqual(['Аня', '3', '']);
  rerender(ANNA);
  expect(values()).toEqual(['Аня', '1', '']);
});

test('a create form keeps its values after a failure and empties what a success sent', async () => {
  const { result } = renderHook(() => useRecordForm({ empty: EMPTY }));
  const form = result.current;
  form.set({ name: 'Анна', phone: '1' });
  await expect(form.submit(() => Promise.reject(new Error('Нельзя')))).rejects.toThrow();
  await form.submit(async () => {}, { clear: ['phone'] });
  expect(form.getValues()).toEqual({ ...EMPTY, name: 'Анна' });
  await form.submit(async () => form.set({ phone: '2' }));
  expect(form.getValues()).toEqual({ ...EMPTY, phone: '2' });
});

test('a keystroke re-renders only the reader of that field', () => {
  const owner = jest.fn(() => useRecordForm({ empty: EMPTY }));
  const form = renderHook(owner).result.current;
  const rendered: string[] = [];
  renderHook(() => rendered.push(useFormValue(form, 'name')));
  act(() => form.set({ phone: '1' }));
  act(() => form.set({ name: 'А' }));
  expect(rendered).toEqual(['', 'А']);
  expect(owner).toHaveBeenCalledTimes(1);
});
