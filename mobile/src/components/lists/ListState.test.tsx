import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { ListState } from './ListState';

test.each([
  ['above the rows', { isEmpty: false, isFetchNextPageError: false }, true],
  ['in place of the text for an empty list', { isEmpty: true, isFetchNextPageError: false }, true],
  ['unless only a further page failed', { isEmpty: false, isFetchNextPageError: true }, false],
])('a failed refetch is shown %s', async (_, { isEmpty, isFetchNextPageError }, isShown) => {
  const query = { data: [], isError: true, isFetchNextPageError, refetch: jest.fn() };
  renderInApp(
    <ListState query={query} isEmpty={isEmpty} emptyText="Пусто">
      <Text>Строки</Text>
    </ListState>,
  );
  await screen.findByText(isEmpty ? 'Не удалось обновить' : 'Строки');
  expect(screen.queryByText('Пусто')).toBeNull();
  expect(screen.queryByText('Не удалось обновить') !== null).toBe(isShown);
});
