import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, screen, waitFor } from '@testing-library/react-native';
import type { CrmContact } from '@/api/crmApi';
import { refresh } from '@/lib/queryClient';
import { pipelinesQuery } from '../crmKeys';
import { type CrmBoard, useCrmBoard } from '../state/useCrmBoard';
import { MoveContactSheet } from './MoveContactSheet';

let board: CrmBoard;
function Board() {
  board = useCrmBoard();
  return <MoveContactSheet s={board} />;
}

test('a stage that comes under the finger is not chosen', async () => {
  let names = ['Заявка', 'Замер', 'Договор'];
  fakeBackend(({ path }) => {
    const stages = names.map((name, orderIndex) => ({ id: name, name, orderIndex }));
    return { body: path === '/crm/pipelines' ? [{ id: 'sales', stages }] : [] };
  });
  renderInApp(<Board />);
  await waitFor(() => expect(board.stages).toHaveLength(3));
  const contact = { id: 'vera', name: 'Вера', stageId: 'Заявка' } as CrmContact;
  act(() => board.setMovePickerContact(contact));
  expect(await screen.findByRole('button', { name: 'Договор' })).toBeEnabled();
  names = ['Заявка', 'Договор', 'Оплата'];
  await act(() => refresh(pipelinesQuery.queryKey));
  const arrived = await screen.findByRole('button', { name: 'Оплата' });
  expect(arrived).toBeDisabled();
  await waitFor(() => expect(arrived).toBeEnabled());
});
