import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { AppModal } from '@/components/modals/AppModal';
import { lazyScreen } from './lazyScreen';

const FAILED = 'Не удалось открыть раздел';

const Broken = () => {
  throw new Error('broken');
};

beforeEach(() => {
  jest.spyOn(console, 'error').mockImplementation();
});

test('code that fails to load is requested again only on retry', async () => {
  const load = jest
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(() => <Text>Деньги</Text>);
  const Screen = lazyScreen(load);
  renderInApp(<Screen />);
  await screen.findByText(FAILED);
  expect(load).toHaveBeenCalledTimes(1);
  fireEvent.press(screen.getByText('Повторить'));
  await screen.findByText('Деньги');
});

test('preloaded code renders at once, and a failed preload is tried again', async () => {
  const load = jest
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(() => <Text>Деньги</Text>);
  const Screen = lazyScreen(load);
  await Screen.preload();
  await Screen.preload();
  renderInApp(<Screen />);
  screen.getByText('Деньги');
});

test.each([
  ['plain', Broken],
  ['lazy', lazyScreen<{ onClose: () => void }>(async () => Broken)],
])('an error in %s content stays inside its modal, which can still be closed', async (_, Body) => {
  const onClose = jest.fn();
  renderInApp(
    <AppModal visible onClose={onClose}>
      <Body onClose={onClose} />
    </AppModal>,
  );
  await screen.findByText(FAILED);
  fireEvent.press(screen.getByText('Закрыть'));
  expect(onClose).toHaveBeenCalled();
});
