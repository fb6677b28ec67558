import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useSectionAssignment } from './useSectionAssignment';

async function open(read: () => Promise<string[]>, write: (ids: string[]) => Promise<unknown>) {
  fakeBackend(() => ({ body: [] }));
  const { result } = await renderHookInApp(() =>
    useSectionAssignment({ queryKey: ['assignment'], read, write, autoSave: true }),
  );
  return { result, tap: (id: string) => act(async () => result.current.toggle(id)) };
}

it('sends quick taps one after another and loses none', async () => {
  let stored = ['a'];
  const waiting: (() => void)[] = [];
  const write = async (ids: string[]) => {
    await new Promise<void>((resolve) => waiting.push(resolve));
    stored = ids;
  };
  const { result, tap } = await open(async () => stored, write);
  await waitFor(() => expect(result.current.sectionIds).toEqual(['a']));
  await tap('b');
  await tap('c');
  expect(waiting).toHaveLength(1);
  await act(async () => waiting[0]?.());
  await tap('a');
  await act(async () => waiting[1]?.());
  await act(async () => waiting[2]?.());
  expect(stored).toEqual(['b', 'c']);
  await waitFor(() => expect(result.current.sectionIds).toEqual(['b', 'c']));
});

it('saves nothing over an assignment that was not read', async () => {
  const write = jest.fn();
  const { result, tap } = await open(() => Promise.reject(new Error('500')), write);
  await tap('a');
  await act(async () => result.current.save());
  expect(write).not.toHaveBeenCalled();
});
