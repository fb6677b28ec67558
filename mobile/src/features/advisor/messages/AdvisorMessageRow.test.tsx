import { useQuery } from '@tanstack/react-query';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '@/lib/queryClient';
import { useAlerts } from '@/toast/systemAlert';
import { AdvisorSignalCard } from '../AdvisorSignalCard';
import type { AdvisorActions } from '../state/useAdvisorActions';
import { AdvisorMessageRow } from './AdvisorMessageRow';

const answer = {
  id: 'a',
  role: 'assistant',
  content: 'Подготовил задачу.',
  payload: { actions: [{ id: 't', kind: 'mutation', title: 'Создать задачу' }] },
};
const { queryKey, ...messages } = {
  queryKey: ['advisorMessages', 'd'],
  queryFn: () => [],
  staleTime: Number.POSITIVE_INFINITY,
};
const confirm = jest.fn();
const hide = jest.fn();
const actions = {
  deleteMessageM: { isRunning: () => false },
  confirmM: { mutate: confirm, isPending: false },
} as unknown as AdvisorActions;

function Chat() {
  useQuery({ queryKey, ...messages });
  return (
    <>
      <AdvisorSignalCard
        signal={{ id: 's', title: 'Просрочено', message: '' }}
        isHiding={false}
        onHide={hide}
      />
      <AdvisorMessageRow message={answer} canWrite actions={actions} />
    </>
  );
}

test.each([
  ['no message is deleted', 'Удалить сообщение', () => useAlerts.getState().alerts.length],
  ['nothing is confirmed', 'Создать задачу', () => confirm.mock.calls.length],
  ['no signal is hidden', 'Скрыть: Просрочено', () => hide.mock.calls.length],
])('%s by a tap aimed before rows moved', async (_, name, count) => {
  queryClient.setQueryData(queryKey, { items: [answer] });
  renderInApp(<Chat />);
  // Its markdown loads on first use, for longer than a tap has to wait.
  await screen.findByText(answer.content);
  const tap = () => fireEvent.press(screen.getByRole('button', { name }));
  await act(async () => {
    queryClient.setQueryData(queryKey, { items: [answer, { id: 'b', role: 'assistant' }] });
    await new Promise((resolve) => setTimeout(resolve, 50));
  });
  tap();
  expect(count()).toBe(0);
  await waitFor(() => {
    tap();
    expect(count()).toBe(1);
  });
});
