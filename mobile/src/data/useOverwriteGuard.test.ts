import { renderHook } from '@testing-library/react-native';
import { useOverwriteGuard } from './useOverwriteGuard';

test('a save that is checked after the next record was opened is held against its own record', () => {
  const open = (id: string) => ({ id, shown: { text: `text of ${id}` } });
  const { result, rerender } = renderHook(
    ({ id, shown }: ReturnType<typeof open>) =>
      useOverwriteGuard(id, shown, () => ({ text: 'typed' }), { text: () => 'Уже изменили' }),
    { initialProps: open('a') },
  );
  const saving = result.current;
  rerender(open('b'));
  expect(() => saving.check({ text: 'text of a' })).not.toThrow();
  expect(() => saving.check({ text: 'text of b' })).toThrow('Уже изменили');
});
