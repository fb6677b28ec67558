import { fakeBackend } from '@test/fakeBackend';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useArchiveProject } from './useArchiveProject';

test('a project can’t be taken back by a tap that was meant to archive it', async () => {
  fakeBackend(() => ({}));
  const toasts = recordToasts();
  const { result } = renderHookInApp(useArchiveProject);
  act(() => result.current.mutate({ id: 'p', archived: true }));
  await waitFor(() => expect(toasts).toEqual(['Проект обновлён']));
  const back = { id: 'p', archived: false };
  expect(result.current.isRunning(back)).toBe(true);
  await waitFor(() => expect(result.current.isRunning(back)).toBe(false));
});
