import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { noteTouch } from '@/lib/doubleTap';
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

test('a double tap removes one row, not also the next one that slides under the finger', () => {
  const removed: string[] = [];
  for (const [after, name] of ['смета.pdf', 'план.pdf'].entries()) {
    renderInApp(
      <Button title="Убрать" label={`Убрать ${name}`} onPress={() => removed.push(name)} />,
    );
    const nativeEvent = { pageX: 200, pageY: 500, timestamp: 1000 + 200 * after };
    noteTouch(nativeEvent);
    fireEvent.press(screen.getByRole('button'), { nativeEvent });
    screen.unmount();
  }
  expect(removed).toEqual(['смета.pdf']);
});
