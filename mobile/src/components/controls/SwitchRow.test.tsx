import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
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
