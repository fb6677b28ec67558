import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, screen, waitFor } from '@testing-library/react-native';
import { invalidate } from '@/data/invalidate';
import { ThreadChooser } from './ThreadChooser';
import { useContactThreads } from './useContactThreads';

const Chooser = () => <ThreadChooser canWrite state={useContactThreads('contact', 'max')} />;

test('a stranger’s chat that comes under the finger is not bound', async () => {
  let ids = ['Иван', 'Олег'];
  fakeBackend(({ path }) => ({
    body: path.endsWith('/bind-candidates')
      ? ids.map((id) => ({ thread: { id, channel: 'max', externalChatId: id } }))
      : [],
  }));
  renderInApp(<Chooser />);
  const stranger = await screen.findByRole('button', { name: /^Олег/ });
  expect(stranger).toBeEnabled();
  ids = ['Олег'];
  await act(() => invalidate('thread'));
  await waitFor(() => expect(stranger).toBeDisabled());
  await waitFor(() => expect(stranger).toBeEnabled());
});
