import { act, renderHook } from '@testing-library/react-native';
import { newDrafts, useDraft } from './drafts';

test('a keystroke redraws only who reads that field', () => {
  const drafts = newDrafts({ title: '', note: '' });
  const drawn: string[] = [];
  renderHook(() => drawn.push(useDraft(drafts, 'title')));
  act(() => drafts.setState({ note: 'а' }));
  act(() => drafts.setState({ title: 'б' }));
  expect(drawn).toEqual(['', 'б']);
});
