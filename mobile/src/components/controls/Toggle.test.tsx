import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { Toggle } from './Toggle';

test('a double tap turns a switch once, and a later tap turns it back', () => {
  const now = jest.spyOn(Date, 'now');
  const onChange = jest.fn();
  renderInApp(<Toggle label="Звук" value={false} onChange={onChange} />);
  for (const [at, value] of [
    [10_000, true],
    [10_200, false],
    [11_000, false],
  ] as const) {
    now.mockReturnValue(at);
    fireEvent(screen.getByLabelText('Звук'), 'valueChange', value);
  }
  now.mockRestore();
  expect(onChange.mock.calls).toEqual([[true], [false]]);
});
