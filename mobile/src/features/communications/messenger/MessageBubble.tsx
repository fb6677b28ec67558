import { memo } from 'react';
import { StyleSheet } from 'react-native';
import type { MessengerChannel, MessengerMessage } from '@/api/commApi';
import { ChatBubble } from '@/components/chat/ChatBubble';
import { AppText } from '@/components/display/AppText';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { dotted, formatDeliveryStatus, messageText } from '../commLabels';

type MessageBubbleProps = { channel: MessengerChannel; message: MessengerMessage };

// Memoised: a poll that brings one message would otherwise re-render the whole thread.
export const MessageBubble = memo(function MessageBubble({ channel, message }: MessageBubbleProps) {
  const { text, isNote } = messageText(channel, message);
  return (
    <ChatBubble
      isOwn={message.direction === 'outbound'}
      style={styles.bubble}
      meta={dotted(
        formatDateTimeRu(message.createdAt),
        formatDeliveryStatus(channel, message.deliveryStatus),
        message.deliveryError,
      )}
    >
      <AppText tone={isNote ? 'textMuted' : 'text'} style={isNote && styles.note}>
        {text}
        {message.clientEditedAt ? ' (изменено)' : ''}
      </AppText>
    </ChatBubble>
  );
});

const styles = StyleSheet.create({
  bubble: { maxWidth: '88%' },
  note: { fontStyle: 'italic' },
});
