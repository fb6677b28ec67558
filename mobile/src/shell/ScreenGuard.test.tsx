import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { ScreenGuard } from './ScreenGuard';

const answer: { text?: string } = {};
const Screen = () => <Text>{(answer.text as string).trim()}</Text>;

test('a screen that can’t be drawn says so and can be tried again', () => {
  jest.spyOn(console, 'error').mockImplementation();
  renderInApp(
    <ScreenGuard>
      <Screen />
    </ScreenGuard>,
  );
  screen.getByText('Не удалось открыть раздел');
  answer.text = 'Деньги';
  fireEvent.press(screen.getByText('Повторить'));
  screen.getByText('Деньги');
});
