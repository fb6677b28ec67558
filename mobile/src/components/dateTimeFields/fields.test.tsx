import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { MobileDateField, MobileDateTimeField, MobileTimeField } from '.';

type Dialog = Parameters<typeof DateTimePickerAndroid.open>[0];

let dialogs: Dialog[];
const dismiss = jest.fn(async () => true);

beforeEach(() => {
  dialogs = [];
  jest.spyOn(DateTimePickerAndroid, 'open').mockImplementation((dialog) => {
    dialogs.push(dialog);
  });
  jest.spyOn(DateTimePickerAndroid, 'dismiss').mockImplementation(dismiss);
});
afterEach(() => {
  jest.restoreAllMocks();
});

const choose = (date: Date) =>
  act(async () =>
    dialogs
      .at(-1)
      ?.onValueChange?.({ nativeEvent: { timestamp: date.getTime(), utcOffset: 0 } }, date),
  );
const cancel = () => act(async () => dialogs.at(-1)?.onDismiss?.());

type FieldProps = { value: string; onChange: (value: string) => void };
type OwnerProps = {
  first: string;
  field: (props: FieldProps) => React.ReactNode;
  onChange: (value: string) => void;
};

/** Keeps the value, as a screen does. */
function Owner({ first, field, onChange }: OwnerProps) {
  const [value, setValue] = useState(first);
  return field({
    value,
    onChange: (next) => {
      onChange(next);
      setValue(next);
    },
  });
}

function show(first: string, field: OwnerProps['field']) {
  const onChange = jest.fn();
  renderInApp(<Owner first={first} field={field} onChange={onChange} />);
  return onChange;
}

test('a date is chosen, kept within its bounds and shown in Russian notation', async () => {
  const minimumDate = new Date(2026, 2, 10, 12);
  const onChange = show('2026-02-30', (props) => (
    <MobileDateField
      {...props}
      label="Дата"
      minimumDate={minimumDate}
      maximumDate={new Date(2026, 2, 20, 12)}
    />
  ));
  fireEvent.press(screen.getByText('Выберите дату'));
  expect(dialogs).toHaveLength(1);
  expect(dialogs[0]).toMatchObject({ mode: 'date', minimumDate });
  await choose(new Date(2026, 2, 1));
  expect(onChange).toHaveBeenCalledWith('2026-03-10');
  expect(screen.getByText('10.03.2026')).toBeOnTheScreen();

  fireEvent.press(screen.getByRole('button', { name: 'Дата: 10.03.2026' }));
  expect(dialogs[1]?.value).toEqual(minimumDate);
  await cancel();
  expect(onChange).toHaveBeenCalledTimes(1);
});

test('a time is shown in full and chosen on a 24-hour clock', async () => {
  const onChange = show('7:05', (props) => <MobileTimeField {...props} />);
  fireEvent.press(screen.getByText('07:05'));
  expect(dialogs[0]).toMatchObject({ mode: 'time', is24Hour: true });
  await choose(new Date(2026, 0, 1, 8, 30));
  expect(onChange).toHaveBeenCalledWith('08:30');
});

test('the value changes only after both a date and a time are picked', async () => {
  const onChange = show('2026-03-01T18:30', (props) => <MobileDateTimeField {...props} />);
  fireEvent.press(screen.getByText('01.03.2026, 18:30'));
  await choose(new Date(2026, 2, 15));
  expect(dialogs.map((dialog) => dialog.mode)).toEqual(['date', 'time']);
  expect(dialogs[1]?.value).toEqual(new Date(2026, 2, 15, 18, 30));
  await cancel();
  expect(onChange).not.toHaveBeenCalled();

  fireEvent.press(screen.getByText('01.03.2026, 18:30'));
  await choose(new Date(2026, 2, 15));
  await choose(new Date(2026, 0, 1, 9, 5));
  expect(onChange).toHaveBeenCalledWith('2026-03-15T09:05');
  expect(dismiss).not.toHaveBeenCalled();
});

test('a field that goes away takes its dialog along', async () => {
  show('', (props) => <MobileDateField {...props} />);
  fireEvent.press(screen.getByText('Выберите дату'));
  screen.unmount();
  expect(dismiss).toHaveBeenCalledWith('date');
});

test('a disabled field opens nothing', () => {
  show('', (props) => <MobileDateField {...props} disabled />);
  fireEvent.press(screen.getByText('Выберите дату'));
  expect(dialogs).toHaveLength(0);
});
