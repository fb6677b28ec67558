import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { noteTouch } from '@/lib/doubleTap';
import { SwitchRow } from './SwitchRow';

test('a tap on the switch or on its title toggles once', () => {
  const onChange = jest.fn();
  renderInApp(<SwitchRow title="Звук" value={false} onChange={onChange} />);
  // A tap on the switch changes its value and also reaches any pressable around it.
  fireEvent(screen.getByLabelText('Звук'), 'valueChange', true);
  fireEvent.press(screen.getByLabelText('Звук'));
  expect(onChange.mock.calls).toEqual([[true]]);
  fireEvent.press(screen.getByText('Звук'));
  expect(onChange.mock.calls).toEqual([[true], [true]]);
});

test('a double tap turns a switch once, a screen reader as often as it is told', () => {
  const onChange = jest.fn();
  const turn = (value: boolean) => fireEvent(screen.getByLabelText('Звук'), 'valueChange', value);
  const touch = (at: number) => noteTouch({ pageX: 300, pageY: 500, timestamp: at });
  renderInApp(<SwitchRow title="Звук" value={false} onChange={onChange} />);
  touch(10_000);
  turn(true);
  touch(10_200);
  turn(false);
  expect(onChange.mock.calls).toEqual([[true]]);
  touch(11_000);
  turn(false);
  turn(true);
  turn(false);
  expect(onChange.mock.calls).toEqual([[true], [false], [true], [false]]);
});

test('the second half of a double tap turns no switch of the modal that has just opened', () => {
  const onChange = jest.fn();
  renderInApp(<SwitchRow title="Звук" value={false} onChange={onChange} />);
  noteTouch({ pageX: 300, pageY: 500, timestamp: 20_000 });
  noteTouch({ pageX: 300, pageY: 500, timestamp: 20_200 });
  fireEvent(screen.getByLabelText('Звук'), 'valueChange', true);
  expect(onChange).not.toHaveBeenCalled();
});
