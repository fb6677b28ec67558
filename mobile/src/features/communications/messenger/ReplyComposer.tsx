import { sendThreadMessage } from '@/api/commApi';
import { ChatComposer } from '@/components/chat/ChatComposer';
import { useAction } from '@/data/useAction';
import { useFormValue } from '@/data/useRecordForm';
import { channelLabel } from '../commLabels';
import type { ContactThreads } from './useContactThreads';

type ReplyComposerProps = { state: ContactThreads; threadId: string };

export function ReplyComposer({ state: { channel, replyForm }, threadId }: ReplyComposerProps) {
  const text = useFormValue(replyForm, 'reply');
  const sendM = useAction(
    async () => {
      const sent = replyForm.getValues().reply;
      await replyForm.submit(() => sendThreadMessage(threadId, sent.trim()));
      // Text typed during the request stays.
      const { reply } = replyForm.getValues();
      if (reply.startsWith(sent)) replyForm.set({ reply: reply.slice(sent.length) });
    },
    {
      record: ['thread', threadId, 'message'],
      changes: ['thread'],
      report: 'none',
      errorText: 'Ошибка отправки',
    },
  );
  return (
    <ChatComposer
      value={text}
      onChangeText={(reply) => replyForm.set({ reply })}
      placeholder={`Сообщение клиенту в ${channelLabel(channel)}…`}
      sendLabel="Отправить"
      sending={sendM.isPending}
      error={sendM.error}
      onSend={() => sendM.mutate()}
    />
  );
}
