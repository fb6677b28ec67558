import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { invalidate } from '@/data/invalidate';
import { type ContactThreads, useContactThreads } from './useContactThreads';

const chat = (id: string) => ({ id, channel: 'max', externalChatId: id });

test.each<[string, (state: ContactThreads) => void, string]>([
  ['shown when nothing else has happened', () => {}, 'stranger'],
  [
    'not shown over a reply that is being typed',
    ({ replyForm }) => replyForm.set({ reply: 'Д' }),
    'a',
  ],
  ['not shown after another chat was chosen', ({ select }) => select('b'), 'b'],
])('a chat that was bound late is %s', async (_, meanwhile, shown) => {
  const response = held();
  fakeBackend(async ({ path }) => {
    if (path.includes('/threads?')) return { body: [chat('a'), chat('b')] };
    if (path.endsWith('/bind-candidates')) return { body: [{ thread: chat('stranger') }] };
    if (path.endsWith('/bind')) await response.until;
    return { body: chat('stranger') };
  });
  const { result } = renderHookInApp(() => useContactThreads('contact', 'max'));
  await waitFor(() => expect(result.current.candidates).toHaveLength(1));
  await waitFor(() => expect(result.current.threadId).toBe('a'));
  act(() => result.current.bindCandidateM.mutate('stranger'));
  act(() => meanwhile(result.current));
  await response.release();
  await waitFor(() => expect(result.current.bindCandidateM.isPending).toBe(false));
  expect(result.current.threadId).toBe(shown);
});

test('no other chat comes under a finger when the server puts it first', async () => {
  let ids = ['a', 'b', 'c'];
  fakeBackend(({ path }) => {
    if (path.includes('/threads?')) return { body: ids.map(chat) };
    if (path.endsWith('/bind-candidates')) return { body: ids.map((id) => ({ thread: chat(id) })) };
    return { body: {} };
  });
  const { result } = renderHookInApp(() => useContactThreads('contact', 'max'));
  const shown = () =>
    [result.current.threads, result.current.candidates].map((rows) =>
      rows.map(({ id }) => id).join(''),
    );
  await waitFor(() => expect(shown()).toEqual(['abc', 'abc']));
  ids = ['new', 'c', 'a'];
  await act(() => invalidate('thread'));
  await waitFor(() => expect(shown()).toEqual(['acnew', 'acnew']));
});
