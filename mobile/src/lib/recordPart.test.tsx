import { act, render } from '@testing-library/react-native';
import { Text } from 'react-native';
import { newDrafts, useDraft } from './drafts';
import { type PartProps, recordPart } from './recordPart';

type State = { total: number; page: number };
const state = (total: number, page: number): State => ({ total, page });

const drawn: string[] = [];
const drafts = newDrafts({ title: '', note: '' });

const READS = ['total'] as const;
const Total = recordPart<PartProps<State, typeof READS> & { hint: string }>(READS, ({ s }) => {
  drawn.push(`total ${s.total}`);
  return null;
});

function Title() {
  const title = useDraft(drafts, 'title');
  drawn.push(`title ${title}`);
  return <Text>{title}</Text>;
}

test('a part and a field are drawn again only for what they read', () => {
  const { rerender } = render(<Total s={state(1, 1)} hint="" />);
  rerender(<Total s={state(1, 2)} hint="" />);
  expect(drawn.splice(0)).toEqual(['total 1']);
  rerender(<Total s={state(2, 2)} hint="" />);
  rerender(<Total s={state(2, 2)} hint="новое" />);
  expect(drawn.splice(0)).toEqual(['total 2', 'total 2']);

  render(<Title />);
  act(() => drafts.setState({ note: 'а' }));
  act(() => drafts.setState({ title: 'б' }));
  expect(drawn).toEqual(['title ', 'title б']);
});
