import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useUiVisibility } from './useUiVisibility';

test('a saved choice comes back with the profile, a refused one changes nothing', async () => {
  let stored: unknown = { hiddenNavKeys: 'broken', hiddenBlocks: null };
  let refuse = false;
  const calls = fakeBackend(({ method, body }) => {
    if (method === 'PATCH' && refuse) return { status: 500, body: { message: 'нет' } };
    if (method === 'PATCH') stored = body;
    return {
      body: {
        currentCompanyId: 'c',
        companies: [{ id: 'c', name: 'C', roleInCompany: 'owner' }],
        uiDisplayPreferences: stored,
      },
    };
  });
  const { result } = renderHookInApp(() => useUiVisibility());
  expect(result.current.navVisible('tasks')).toBe(false);
  expect(result.current.blockVisible('tasks', 'create')).toBe(true);
  await waitFor(() => expect(result.current.navVisible('tasks')).toBe(true));

  const patch = { hiddenNavKeys: ['tasks'], hiddenBlocks: { tasks: ['create'] } };
  await act(() => result.current.patchPreferences(patch));
  await waitFor(() => expect(result.current.navVisible('tasks')).toBe(false));
  expect(calls.map((call) => call.method)).toEqual(['GET', 'PATCH', 'GET']);
  expect(calls[1]).toMatchObject({ path: '/ui-display-preferences', body: patch });
  expect(result.current.blockVisible('tasks', 'create')).toBe(false);

  refuse = true;
  await act(() => expect(result.current.patchPreferences({ hiddenNavKeys: [] })).rejects.toThrow());
  expect(result.current.navVisible('tasks')).toBe(false);
});
