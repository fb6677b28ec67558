import { act, render } from '@testing-library/react-native';
import { createRef, useEffect } from 'react';
import { List } from './List';
import type { ListHandle } from './listProps';

const unmounted: string[] = [];

function Row({ name }: { name: string }) {
  useEffect(() => () => void unmounted.push(name), [name]);
  return null;
}

test.each([
  ['before the first row', ['bar', 'a', 'b']],
  ['with a new section', ['a', 'b', 'bar', 'c']],
])('rows stay mounted when a sticky one appears %s', (_, withBar) => {
  unmounted.length = 0;
  const list = (data: string[]) => (
    <List
      data={data}
      keyExtractor={(name) => name}
      stickyRows={data.flatMap((name, index) => (name === 'bar' ? [index] : []))}
      renderItem={({ item }) => <Row name={item} />}
    />
  );
  const { rerender } = render(list(['a', 'b']));
  rerender(list(withBar));
  expect(unmounted).toEqual([]);
  rerender(list(['a', 'b']));
  expect(unmounted).toEqual(withBar.filter((name) => name !== 'a' && name !== 'b'));
});

test('a row that is gone before the list has scrolled to it doesn’t crash the app', () => {
  jest.useFakeTimers();
  const ref = createRef<ListHandle>();
  const list = (data: string[]) => (
    <List
      ref={ref}
      data={data}
      keyExtractor={({ length }) => `${length}`}
      renderItem={() => null}
    />
  );
  const { rerender } = render(list(['a', 'bb']));
  ref.current?.scrollToIndex({ index: 1 });
  rerender(list(['a']));
  act(() => jest.runAllTimers());
  jest.useRealTimers();
});
