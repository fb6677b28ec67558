import { useQuery } from '@tanstack/react-query';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '@/lib/queryClient';
import { useAlerts } from '@/toast/systemAlert';
import type { AdvisorActions } from '../state/useAdvisorActions';
import { AdvisorMessageRow } from './AdvisorMessageRow';

const question = { id: 'q', role: 'user', content: 'Помоги с договором' };
const { queryKey, ...messages } = {
  queryKey: ['advisorMessages', 'd'],
  queryFn: () => [],
  staleTime: Number.POSITIVE_INFINITY,
};
const actions = { deleteMessageM: { isRunning: () => false } } as unknown as AdvisorActions;

function Chat() {
  useQuery({ queryKey, ...messages });
  return <AdvisorMessageRow message={question} canWrite actions={actions} />;
}

test('no message is offered for deletion by a tap aimed before an answer moved it', async () => {
  queryClient.setQueryData(queryKey, { items: [question] });
  renderInApp(<Chat />);
  const tap = () => fireEvent.press(screen.getByLabelText('Удалить сообщение'));
  await act(async () => {
    queryClient.setQueryData(queryKey, { items: [question, { id: 'a', role: 'assistant' }] });
    await new Promise((resolve) => setTimeout(resolve, 50));
  });
  tap();
  expect(useAlerts.getState().alerts).toEqual([]);
  await waitFor(() => {
    tap();
    expect(useAlerts.getState().alerts).toMatchObject([{ title: 'Удалить сообщение?' }]);
  });
});
