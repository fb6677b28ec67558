import { act, renderHook } from '@testing-library/react-native';
import { allOf, typedIn } from './leaveForm';
import { useRecordForm } from './useRecordForm';

test.each([
  ['asks nothing after a choice', { type: 'bank' }, false],
  ['asks nothing after a start value was deleted', { name: '' }, false],
  ['asks before typed text is lost', { name: 'Сейф' }, true],
])('a new record %s', (_, edits, isLost) => {
  const empty = { name: 'Касса', type: 'cash' };
  const { result } = renderHook(() => useRecordForm({ record: ['account'], empty }));
  act(() => result.current.set(edits));
  expect(typedIn(result.current, ({ name }) => [name]).hasUnsent()).toBe(isLost);
});

test('a card drops only what would be lost, not what a save has yet to send', () => {
  const part = (isUnsent: boolean) => ({ hasUnsent: () => isUnsent, reset: jest.fn() });
  const [saving, comment] = [part(false), part(true)];
  allOf(() => [saving, comment]).reset();
  expect(saving.reset).not.toHaveBeenCalled();
  expect(comment.reset).toHaveBeenCalled();
});
