import { render, screen } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { WebFrame } from './WebFrame';

function webViewOf(html: string) {
  render(<WebFrame html={html} label="Письмо" />);
  return screen.getByLabelText('Письмо').props;
}

afterEach(() => jest.restoreAllMocks());

test.each([
  ['https://example.ru/offer', true],
  ['mailto:anna@example.ru', true],
  ['tel:+79001112233', true],
  ['intent://pay#Intent;end', false],
  ['file:///data/data/app/tokens', false],
  ['data:text/html,<form>', false],
  ['javascript:alert(1)', false],
])('a tapped link to %s never loads in the frame; handed to the system: %s', (url, isOpened) => {
  const open = jest.spyOn(Linking, 'openURL').mockClear().mockResolvedValue(true);
  const { onShouldStartLoadWithRequest, onOpenWindow, originWhitelist } = webViewOf('');
  onOpenWindow({ nativeEvent: { targetUrl: url } });
  expect(open.mock.calls).toEqual(isOpened ? [[url]] : []);
  // Any narrower list would let the library open the URL before the guard sees it.
  expect(originWhitelist).toEqual(['*']);
  expect(onShouldStartLoadWithRequest({ url })).toBe(false);
});

test('outside HTML cannot leave the sandbox that stops its forms and refreshes', () => {
  const { source, javaScriptEnabled, setSupportMultipleWindows } = webViewOf(
    '"></iframe><form action="https://x">&quot;',
  );
  const [, sandbox, content] = /<iframe sandbox="([^"]*)" srcdoc="([^"]*)"><\/iframe>$/.exec(
    source.html,
  ) as string[];
  expect(javaScriptEnabled).toBe(false);
  // Without multiple windows Android would load a link in the frame's own page.
  expect(setSupportMultipleWindows).not.toBe(false);
  expect(sandbox).not.toMatch(/scripts|forms|same-origin|top-navigation/);
  expect(content).toContain('<form action=&quot;https://x&quot;>&amp;quot;');
});

test('no link of an e-mail names the frame as its target', () => {
  const targets = ['""', "'_self'", '"_TOP"', '_parent'].map((one) => `<a target=${one} href=x>`);
  const { source } = webViewOf(`${targets.join('')}<a target="_blank" href=y>`);
  expect(source.html.match(/<a [^>]*>/g)).toEqual([
    ...targets.map(() => '<a href=x>'),
    '<a target=&quot;_blank&quot; href=y>',
  ]);
});

test('a video is loaded as a part of the web app, and fills the screen on demand', () => {
  render(<WebFrame scripts uri="https://video.ru/1" referrer="https://app.ru" label="Урок" />);
  expect(screen.getByLabelText('Урок').props).toMatchObject({
    source: { uri: 'https://video.ru/1', headers: { Referer: 'https://app.ru' } },
    allowsFullscreenVideo: true,
  });
});
