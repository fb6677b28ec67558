import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, screen } from '@testing-library/react-native';
import { PresentationEntitySectionMobile } from './PresentationEntitySectionMobile';

test('a card shows the end of a generation that was started elsewhere', async () => {
  jest.useFakeTimers();
  const deck = { id: 'p', title: 'Итоги', status: 'generating' };
  const calls = fakeBackend(({ path }) => ({
    body: path.endsWith('/auth/profile')
      ? { currentCompanyId: 'c', companies: [{ id: 'c', roleInCompany: 'owner' }] }
      : { items: [{ ...deck }] },
  }));
  renderInApp(<PresentationEntitySectionMobile projectId="x" />);
  await screen.findByText('Генерация');
  deck.status = 'ready';
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect(screen.getByText('Готово')).toBeOnTheScreen();
  const read = calls.length;
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect(calls).toHaveLength(read);
});
