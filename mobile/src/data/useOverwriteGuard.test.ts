import { renderHook } from '@testing-library/react-native';
import { useOverwriteGuard } from './useOverwriteGuard';

const formOf = (typed: string) => ({ store: {}, getChanges: () => ({ text: typed }) });

function openCard(form: ReturnType<typeof formOf>, text: string) {
  const { result, rerender } = renderHook(
    (card: { form: typeof form; text: string }) =>
      useOverwriteGuard(card.form, { text: card.text }, { text: () => 'Уже изменили' }),
    { initialProps: { form, text } },
  );
  return {
    openNext: (next: typeof form, its: string) => rerender({ form: next, text: its }),
    guard: () => result.current,
  };
}

test('a save that is checked after the next record was opened is held against its own record', () => {
  const card = openCard(formOf('typed'), 'text of a');
  const saving = card.guard();
  card.openNext(formOf(''), 'text of b');
  expect(() => saving.check({ text: 'text of a' })).not.toThrow();
  expect(() => saving.check({ text: 'text of b' })).toThrow('Уже изменили');
});

test('opened again after another record, the user still goes on from what they saw and sent', () => {
  const form = formOf('typed');
  const card = openCard(form, 'first');
  card.guard().addSent({ text: 'sent' });
  card.openNext(formOf(''), '');
  const { guard } = openCard(form, 'by a colleague');
  expect(() => guard().check({ text: 'sent' })).not.toThrow();
  expect(() => guard().check({ text: 'by a colleague' })).toThrow('Уже изменили');
});

test('text that only a save of another field has read and sent is still unseen', () => {
  const changes: { text?: string } = {};
  const { guard } = openCard({ store: {}, getChanges: () => changes as { text: string } }, 'first');
  guard().check({ text: 'by a colleague' });
  guard().addSent({ text: 'by a colleague' });
  changes.text = 'typed during that save';
  expect(() => guard().check({ text: 'by a colleague' })).toThrow('Уже изменили');
  expect(() => guard().check({ text: 'by a colleague' })).not.toThrow();
});
