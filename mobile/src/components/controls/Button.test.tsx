import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { Button } from './Button';

test('a deletion that nobody has asked for does not seem to run', () => {
  const removal = (busy: boolean) => (
    <Button title="Удалить" variant="danger" busy={busy} onPress={() => {}} />
  );
  const button = () => screen.getByRole('button', { name: 'Удалить' });

  renderInApp(removal(true));
  expect(button()).toBeDisabled();
  expect(button()).not.toBeBusy();

  screen.rerender(removal(false));
  fireEvent.press(button());
  screen.rerender(removal(true));
  expect(button()).toBeBusy();
});
