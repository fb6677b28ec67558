import { createStore, useStore } from 'zustand';
import { type MessengerChannel, sendThreadMessage } from '@/api/commApi';
import { ChatComposer } from '@/components/chat/ChatComposer';
import { useAction } from '@/data/useAction';
import { refresh } from '@/lib/queryClient';
import { useIsMounted } from '@/lib/useIsMounted';
import { useKeptState } from '@/navigation/useKeptState';
import { extractErrorMessage, notifyError } from '@/toast';
import { commKeys } from '../commKeys';
import { channelLabel } from '../commLabels';

type ReplyComposerProps = { crmContactId: string; channel: MessengerChannel; threadId: string };

const SEND_FAILED = 'Ошибка отправки';

export function ReplyComposer({ crmContactId, channel, threadId }: ReplyComposerProps) {
  const [reply] = useKeptState(`comm-reply-${crmContactId}-${channel}`, () =>
    createStore(() => ''),
  );
  const text = useStore(reply);
  const isMounted = useIsMounted();

  const sendM = useAction(
    async () => {
      const sent = reply.getState();
      await sendThreadMessage(threadId, sent.trim());
      // Text typed during the request stays.
      reply.setState((now) => (now.startsWith(sent) ? now.slice(sent.length) : now));
      await refresh(commKeys.messages(threadId), commKeys.threads(crmContactId, channel));
    },
    { report: 'none', errorText: SEND_FAILED, keptAs: `comm-send-${crmContactId}-${channel}` },
  );
  const send = () =>
    sendM.mutateAsync().catch((error: unknown) => {
      // The user has left the chat and would take the message for sent.
      if (!isMounted()) notifyError(extractErrorMessage(error, SEND_FAILED));
    });

  return (
    <ChatComposer
      value={text}
      onChangeText={(next) => reply.setState(next)}
      placeholder={`Сообщение клиенту в ${channelLabel(channel)}…`}
      sendLabel="Отправить"
      sending={sendM.isPending}
      error={sendM.error}
      onSend={send}
    />
  );
}
