import type { GestureResponderEvent } from 'react-native';
import { handleTap, hitsNewView, noteNewView } from './doubleTap';

let now = 0;
beforeEach(() => {
  now += 10_000;
});

test.each([
  ['the second half of a double tap', { after: 250, pageY: 505 }, true],
  ['a later tap', { after: 500, pageY: 500 }, false],
  ['a tap beside the spot that opened it', { after: 250, pageY: 550 }, false],
])('in a modal that has just opened, %s', (_, { after, pageY }, isStopped) => {
  expect(hitsNewView({ pageX: 200, pageY: 500, timestamp: now })).toBe(false);
  noteNewView();
  const second = { pageX: 200, pageY, timestamp: now + after };
  expect(hitsNewView(second)).toBe(isStopped);
  // A third tap of an impatient finger means as little as the second.
  expect(hitsNewView({ ...second, timestamp: now + after + 50 })).toBe(isStopped);
});

test('quick taps on a view that stays are all counted', () => {
  for (const after of [0, 150, 300]) {
    expect(hitsNewView({ pageX: 200, pageY: 500, timestamp: now + after })).toBe(false);
  }
});

test('two actions that take each other’s place are not both run by a double tap', () => {
  const ran: string[] = [];
  const tap = (title: string, after: number) => {
    const event = { nativeEvent: { pageX: 200, pageY: 500, timestamp: now + after } };
    handleTap(event as GestureResponderEvent, () => ran.push(title), title);
  };
  tap('В архив', 0);
  tap('Восстановить', 200);
  tap('Восстановить', 900);
  tap('Восстановить', 1000);
  expect(ran).toEqual(['В архив', 'Восстановить', 'Восстановить']);
});
