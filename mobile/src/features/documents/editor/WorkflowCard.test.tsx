import { fakeBackend } from '@test/fakeBackend';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useEffect, useEffectEvent } from 'react';
import { invalidate } from '@/data/invalidate';
import { useDocumentsPageState } from '../useDocumentsPageState';
import { WorkflowCard } from './WorkflowCard';

function Editor() {
  const m = useDocumentsPageState();
  const open = useEffectEvent(() => m.openEditDoc({ id: 'd' }));
  useEffect(() => open(), []);
  return <WorkflowCard m={m} />;
}

test('nothing is signed when a colleague’s step has put that button under the finger', async () => {
  const document = { id: 'd', status: 'draft' };
  const steps = {
    draft: { status: 'review', label: 'На согласование' },
    review: { status: 'signed', label: 'Подписать' },
  };
  const companies = [{ id: 'c', roleInCompany: 'owner' }];
  const calls = fakeBackend(({ path }) => {
    if (path === '/auth/profile') return { body: { currentCompanyId: 'c', companies } };
    if (path === '/documents/d') return { body: document };
    if (path !== '/documents/d/workflow-context') return { body: [] };
    return { body: { allowedTransitions: [steps[document.status as keyof typeof steps]] } };
  });
  const signs = () => fireEvent.press(screen.getByText('Подписать'));
  const sent = () => calls.filter(({ method }) => method === 'PATCH').map(({ body }) => body);
  renderInApp(<Editor />);
  await screen.findByText('На согласование');
  document.status = 'review';
  await act(() => invalidate('document'));
  await screen.findByText('Подписать');
  signs();
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(sent()).toEqual([]);
  await waitFor(() => {
    signs();
    expect(sent()).toEqual([{ status: 'signed' }]);
  });
});
