import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useLegalEntities } from '@/data/directories';
import { namedOptions } from './namedOptions';
import { OPTIONS_FAILED } from './optionsState';
import { SelectField } from './SelectField';

function LegalEntityField() {
  const { items, query } = useLegalEntities();
  const options = namedOptions(items);
  return (
    <SelectField caption="Юрлицо" value="a" options={options} query={query} onSelect={jest.fn()} />
  );
}

test('options that are loading or have failed don’t look like an empty list', async () => {
  let isDown = true;
  fakeBackend(() => (isDown ? { status: 500 } : { body: [{ id: 'a', name: 'ООО «Альфа»' }] }));
  renderInApp(<LegalEntityField />);
  expect(screen.getByText('Загрузка…')).toBeOnTheScreen();
  await screen.findByText(OPTIONS_FAILED, {}, { timeout: 5000 });

  isDown = false;
  fireEvent.press(screen.getByText('Повторить'));
  await screen.findByText('ООО «Альфа»');
  expect(screen.queryByText(OPTIONS_FAILED)).toBeNull();
});

test('a tap chooses what it was aimed at, though another option arrives', async () => {
  const onSelect = jest.fn();
  const field = (...names: string[]) => (
    <SelectField
      caption="Склад"
      value=""
      options={names.map((name) => ({ id: name, label: name }))}
      onSelect={onSelect}
    />
  );
  const { rerender } = renderInApp(field('Южный'));
  const open = () => fireEvent.press(screen.getByLabelText('Склад: не выбрано'));
  open();
  const touched = await screen.findByRole('button', { name: 'Южный' });
  fireEvent(touched, 'pressIn');
  rerender(field('Северный', 'Южный'));
  fireEvent.press(touched);
  expect(onSelect).toHaveBeenCalledWith('Южный');

  open();
  await screen.findByRole('button', { name: 'Северный' });
  rerender(field('Восточный', 'Северный', 'Южный'));
  const arrived = screen.getByRole('button', { name: 'Восточный' });
  fireEvent.press(arrived);
  expect(onSelect).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(arrived).toBeEnabled());
  fireEvent.press(arrived);
  expect(onSelect).toHaveBeenLastCalledWith('Восточный');
});
