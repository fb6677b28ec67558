import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import { AppText } from './AppText';

test('a sum is kept on one line, but a text that can be copied keeps its own spaces', () => {
  renderInApp(
    <>
      <AppText>Итого: {'1 250 000 ₽'}</AppText>
      <AppText selectable>+7 912 345-67-89</AppText>
    </>,
  );
  const asRendered = { normalizer: (text: string) => text };
  screen.getByText('Итого: 1\u00a0250\u00a0000\u00a0₽', asRendered);
  screen.getByText('+7 912 345-67-89', asRendered);
});
