import { renderInApp } from '@test/render';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { EditorState } from './editorProps';
import { WorkflowCard } from './WorkflowCard';

test('further taps on a step that has been taken don’t take the next one', async () => {
  const mutate = jest.fn();
  const stateWith = (current: string, status: string) =>
    ({
      documentDetailQ: { data: { status: current } },
      workflowQ: { data: { allowedTransitions: [{ status, label: status }] } },
      transitionDocM: { isPending: false, running: [], mutate },
    }) as unknown as EditorState;
  const { rerender } = renderInApp(<WorkflowCard m={stateWith('draft', 'review')} />);
  const tap = (label: string) => fireEvent.press(screen.getByRole('button', { name: label }));
  tap('review');
  // The next steps come with a refetch.
  rerender(<WorkflowCard m={stateWith('review', 'review')} />);
  tap('review');
  const next = stateWith('review', 'signed');
  rerender(<WorkflowCard m={next} />);
  tap('signed');
  expect(mutate.mock.calls).toEqual([['review']]);
  await waitFor(() => expect(screen.getByRole('button', { name: 'signed' })).toBeEnabled());
  tap('signed');
  expect(mutate).toHaveBeenLastCalledWith('signed');
});
