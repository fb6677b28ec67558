import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { TrainingEmployeePanel } from './TrainingEmployeePanel';
import { trainingKeys } from './trainingKeys';
import { useTrainingShelf } from './useTrainingShelf';

const Panel = () => <TrainingEmployeePanel shelf={useTrainingShelf(false, true)} />;

it('confirms no material that took the place of a deleted one under the finger', async () => {
  let materials = [{ id: 'old', title: 'Памятка', type: 'text' }];
  const calls = fakeBackend(({ method, path }) => {
    if (method === 'POST') return { body: {} };
    return { body: path.endsWith('/materials') ? materials : [{ id: 's', title: 'Раздел' }] };
  });
  const confirmed = () => calls.filter(({ method }) => method === 'POST').map(({ path }) => path);
  renderInApp(<Panel />);
  await screen.findByText('Ознакомлен');
  materials = [{ id: 'new', title: 'Приказ', type: 'text' }];
  await act(() => refresh(trainingKeys.all));
  await waitFor(() => expect(screen.queryAllByText('Памятка')).toEqual([]), { interval: 10 });
  await act(async () => fireEvent.press(screen.getByText('Ознакомлен')));
  expect(confirmed()).toEqual([]);
  await waitFor(() => {
    fireEvent.press(screen.getByText('Ознакомлен'));
    expect(confirmed()).toEqual(['/training/materials/new/acknowledge']);
  });
});
