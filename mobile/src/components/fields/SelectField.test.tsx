import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useLegalEntities } from '@/data/directories';
import { invalidate } from '@/data/invalidate';
import { namedOptions } from './namedOptions';
import { OPTIONS_FAILED } from './optionsState';
import { SelectField } from './SelectField';

function LegalEntityField({ onSelect = jest.fn() }) {
  const { items, query } = useLegalEntities();
  const options = [...namedOptions(items), { id: '', label: 'Все юрлица' }];
  return (
    <SelectField caption="Юрлицо" value="a" options={options} query={query} onSelect={onSelect} />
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

test('the first load pushes no option under a finger that is aimed at the own one', async () => {
  const { until, release } = held();
  fakeBackend(async () => {
    await until;
    return { body: [{ id: 'b', name: 'Южный' }] };
  });
  renderInApp(<LegalEntityField />);
  fireEvent.press(screen.getByLabelText('Юрлицо: Загрузка…'));
  expect(await screen.findByRole('button', { name: 'Все юрлица' })).toBeEnabled();
  await act(release);
  const arrived = await screen.findByRole('button', { name: 'Южный' });
  expect(arrived).toBeDisabled();
  await waitFor(() => expect(arrived).toBeEnabled());
});

test('a tap chooses what it was aimed at, though another option arrives', async () => {
  let names = ['Южный'];
  fakeBackend(() => ({ body: names.map((name) => ({ id: name, name })) }));
  const arrive = (...next: string[]) => {
    names = next;
    return invalidate('legalEntity');
  };
  const onSelect = jest.fn();
  renderInApp(<LegalEntityField onSelect={onSelect} />);
  const open = async () => fireEvent.press(await screen.findByLabelText('Юрлицо: не выбрано'));
  await open();
  const touched = await screen.findByRole('button', { name: 'Южный' });
  await waitFor(() => expect(touched).toBeEnabled());
  fireEvent(touched, 'pressIn');
  await act(() => arrive('Северный', 'Южный'));
  await screen.findByRole('button', { name: 'Северный' });
  fireEvent.press(touched);
  expect(onSelect).toHaveBeenCalledWith('Южный');

  await open();
  await screen.findByRole('button', { name: 'Северный' });
  await act(() => arrive('Восточный', 'Северный', 'Южный'));
  const arrived = await screen.findByRole('button', { name: 'Восточный' });
  fireEvent.press(arrived);
  expect(onSelect).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(arrived).toBeEnabled());
  fireEvent.press(arrived);
  expect(onSelect).toHaveBeenLastCalledWith('Восточный');
});
