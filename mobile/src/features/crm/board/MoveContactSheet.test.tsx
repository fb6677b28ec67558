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

test('no other stage comes under a finger while the sheet is open', async () => {
  let names = ['Заявка', 'Замер', 'Договор'];
  fakeBackend(({ path }) => {
    const stages = names.map((name, orderIndex) => ({ id: name, name, orderIndex }));
    return { body: path === '/crm/pipelines' ? [{ id: 'sales', stages }] : [] };
  });
  renderInApp(<Board />);
  await waitFor(() => expect(board.stages).toHaveLength(3));
  const opens = (id: string) =>
    act(() => board.setMovePickerContact({ id, name: id, stageId: 'Заявка' } as CrmContact));
  opens('Вера');
  await screen.findByText('Договор');
  names = ['Заявка', 'Договор', 'Оплата'];
  await act(() => refresh(pipelinesQuery.queryKey));
  await waitFor(() => expect(board.stages.map(({ name }) => name)).toEqual(names));
  const shown = () =>
    screen.getAllByText(/^(Заявка|Замер|Договор|Оплата)$/).map((one) => one.props.children);
  expect(shown()).toEqual(['Заявка', 'Замер', 'Договор']);
  opens('Олег');
  await screen.findByText('Оплата');
});
