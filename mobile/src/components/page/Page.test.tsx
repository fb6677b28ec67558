import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Page } from './Page';
import { pageList } from './pageList';

const NAMES = ['Анна', 'Борис'];
const rendered = jest.fn();

function NameRow({ item, suffix }: { item: string; suffix: string }) {
  rendered(item);
  return <AppText>{item + suffix}</AppText>;
}

function People() {
  const [clicks, setClicks] = useState(0);
  const [isOpen, setOpen] = useState(true);
  const people = pageList({
    key: 'people',
    title: 'Люди',
    open: { isOpen, toggleOpen: () => setOpen(!isOpen) },
    head: <Button title="Ещё раз" onPress={() => setClicks(clicks + 1)} />,
    data: NAMES,
    keyExtractor: (name) => name,
    Row: NameRow,
    shared: { suffix: clicks > 1 ? '!' : '' },
  });
  return <Page title="Страница" lists={[people]} />;
}

test('re-renders rows only when what they share changes, and folds them with their head', async () => {
  await renderInApp(<People />);
  await screen.findByText('Борис');
  rendered.mockClear();
  fireEvent.press(screen.getByText('Ещё раз'));
  expect(rendered).not.toHaveBeenCalled();
  fireEvent.press(screen.getByText('Ещё раз'));
  await screen.findByText('Борис!');

  fireEvent.press(screen.getByText('Люди'));
  expect(screen.queryByText('Борис!')).toBeNull();
  expect(screen.queryByText('Ещё раз')).toBeNull();
});
