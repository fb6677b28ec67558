import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { ListState } from './ListState';

test.each([
  ['above the rows', { isEmpty: false, isFetchNextPageError: false }, true],
  ['when the list was empty', { isEmpty: true, isFetchNextPageError: false }, true],
  ['unless only a further page failed', { isEmpty: false, isFetchNextPageError: true }, false],
])('a failed refetch is shown %s', async (_, { isEmpty, isFetchNextPageError }, isShown) => {
  const query = { data: [], isError: true, isFetchNextPageError, refetch: jest.fn() };
  renderInApp(
    <ListState query={query} isEmpty={isEmpty} emptyText="Пусто">
      <Text>Строки</Text>
    </ListState>,
  );
  await screen.findByText(isEmpty ? 'Пусто' : 'Строки');
  expect(screen.queryByText('Не удалось обновить') !== null).toBe(isShown);
});
