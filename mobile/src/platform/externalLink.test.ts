import { Linking } from 'react-native';
import { openExternalLink } from './externalLink';

it.each([
  ['https://example.com/a?b=1', true],
  [' HTTP://example.com ', true],
  ['mailto:anna@example.com', true],
  ['tel:+79001234567', true],
  ['javascript:alert(1)//https://example.com', false],
  ['intent://scan/#Intent;scheme=zxing;end', false],
  ['file:///data/data/app/secret', false],
  ['content://contacts/people', false],
  ['example.com', false],
])('opens %s: %s', async (url, isOpened) => {
  const openURL = jest.spyOn(Linking, 'openURL').mockClear().mockResolvedValue(true);
  expect(await openExternalLink(url)).toBe(isOpened);
  expect(openURL).toHaveBeenCalledTimes(isOpened ? 1 : 0);
});
