import { renderHook } from '@testing-library/react-native';
import { useOverwriteGuard } from './useOverwriteGuard';

function openCard(id: string, text: string) {
  const changes: { text?: string } = {};
  const { result, rerender } = renderHook(
    (card: { id: string; text: string }) =>
      useOverwriteGuard(card.id, { text: card.text }, () => changes, {
        text: () => 'Уже изменили',
      }),
    { initialProps: { id, text } },
  );
  return {
    type: (typed: string) => {
      changes.text = typed;
    },
    openNext: (next: string, its: string) => rerender({ id: next, text: its }),
    guard: () => result.current,
  };
}

test('a save that is checked after the next record was opened is held against its own record', () => {
  const card = openCard('a', 'text of a');
  card.type('typed');
  const saving = card.guard();
  card.openNext('b', 'text of b');
  expect(() => saving.check({ text: 'text of a' })).not.toThrow();
  expect(() => saving.check({ text: 'text of b' })).toThrow('Уже изменили');
});

test('after a look at another record the user still goes on from what they saw and sent', () => {
  const card = openCard('a', 'first');
  card.type('typed');
  card.guard().addSent({ text: 'sent' });
  card.openNext('b', '');
  card.openNext('a', 'by a colleague');
  expect(() => card.guard().check({ text: 'sent' })).not.toThrow();
  expect(() => card.guard().check({ text: 'by a colleague' })).toThrow('Уже изменили');
});
