import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { InvitationsBlock } from './InvitationsBlock';
import { useInvitations } from './useInvitations';

const Block = () => <InvitationsBlock state={useInvitations()} />;

it('gives the next person the rights that were set while the last was being invited', async () => {
  const save = held();
  const calls = fakeBackend(async ({ method }) => {
    if (method === 'GET') return { body: [] };
    await save.until;
    return { body: { id: String(calls.length) } };
  });
  renderInApp(<Block />);
  const email = await screen.findByPlaceholderText('Эл. почта');
  const invite = async (address: string) => {
    fireEvent.changeText(email, address);
    await act(async () => fireEvent.press(screen.getByText('Отправить приглашение')));
  };
  await invite('anna@example.com');
  fireEvent(screen.getByLabelText('Деньги: чтение'), 'valueChange', false);
  await save.release();
  await waitFor(() => expect(email.props.value).toBe(''));
  await waitFor(async () => {
    await invite('boris@example.com');
    const sent = calls.filter(({ method }) => method === 'POST').map(({ body }) => body);
    expect(sent).toMatchObject([
      { email: 'anna@example.com', moduleAccess: { finance: { read: true } } },
      { email: 'boris@example.com', moduleAccess: { finance: { read: false } } },
    ]);
  });
});
