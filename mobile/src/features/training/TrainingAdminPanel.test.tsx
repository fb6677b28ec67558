import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { TrainingAdminPanel } from './TrainingAdminPanel';
import { useTrainingAdmin } from './useTrainingAdmin';

const Panel = () => <TrainingAdminPanel admin={useTrainingAdmin(true)} />;

it('locks all actions of a material while one of them runs', async () => {
  const deletion = held();
  const calls = fakeBackend(async ({ method, path }) => {
    if (method === 'GET')
      return { body: path.endsWith('/sections') ? [{ id: 's' }] : [{ id: 'm', type: 'file' }] };
    await deletion.until;
    return { body: {} };
  });
  renderInApp(<Panel />);
  const remove = await screen.findByText('Удалить');
  await act(async () => fireEvent.press(remove));
  await act(async () => fireEvent.press(screen.getByText('Опубликовать')));
  expect(screen.getByRole('button', { name: 'Загрузить файл' })).toBeDisabled();
  await deletion.release();
  await waitFor(() => expect(screen.getByText('Удалить')).toBeEnabled());
  expect(calls.map(({ method }) => method)).not.toContain('PATCH');
});
