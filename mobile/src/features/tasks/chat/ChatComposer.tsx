import X from 'lucide-react-native/icons/x';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Platform, Pressable, Text, TextInput, View } from 'react-native';
import { useStore } from 'zustand';
import { Button } from '@/components/controls/Button';
import { Chip } from '@/components/controls/Chips';
import { IconButton } from '@/components/controls/IconButton';
import { AppText } from '@/components/display/AppText';
import { control, space, type } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { notifyError } from '@/toast';
import { truncatePreview } from '../taskConstants';
import { chooseAttachments } from './chooseAttachments';
import type { TaskChatScreen } from './TaskChatPanel';
import { TaskVoiceRecorder } from './TaskVoiceRecorder';

type PartProps = { s: TaskChatScreen; mayWrite: boolean };

/** Everything below the messages. */
export function ChatComposer({ s }: { s: TaskChatScreen }) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const mayWrite = s.canWriteTasks && !s.isSelectedTaskClosed;
  return (
    <View style={styles.composer}>
      <AttachRow s={s} mayWrite={mayWrite} />
      {s.replyToMessage && (
        <Mode
          title={`Ответ на: ${s.replyToMessage.userName || 'Участник'}`}
          text={truncatePreview(s.replyToMessage.body, 160)}
        >
          <IconButton
            icon={X}
            label="Не отвечать"
            size={20}
            onPress={() => s.setReplyToMessage(null)}
          />
        </Mode>
      )}
      {s.editingMessageId && (
        <Mode title="Редактирование сообщения">
          <Button
            variant="quiet"
            title="Отмена"
            onPress={() => {
              s.setEditingMessageId(null);
              s.setMsg('');
            }}
          />
        </Mode>
      )}
      <SendRow s={s} mayWrite={mayWrite} />
    </View>
  );
}

/** The children end the mode. */
type ModeProps = { title: string; text?: string; children: ReactNode };

/** What the text in the field will become. */
function Mode({ title, text, children }: ModeProps) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  return (
    <View style={styles.mode}>
      <View style={styles.modeText}>
        <Text style={styles.modeTitle}>{title}</Text>
        {text ? (
          <AppText kind="second" tone="textSecondary" numberOfLines={3}>
            {text}
          </AppText>
        ) : null}
      </View>
      {children}
    </View>
  );
}

function AttachRow({ s, mayWrite }: PartProps) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const [isPreparing, setPreparing] = useState(false);
  const { selectedTaskId, uploadMessageFileM: files, uploadVoiceMessageM: voice } = s;
  const isOff = !mayWrite || !selectedTaskId;
  const isSending = isPreparing || files.isPending;

  const attach = () =>
    chooseAttachments(async (chosen) => {
      setPreparing(true);
      try {
        const ready = await chosen;
        if (ready.length > 0) files.mutate(ready);
      } catch (error) {
        notifyError(error instanceof Error ? error.message : String(error));
      }
      setPreparing(false);
    });

  return (
    <View style={styles.attachRow}>
      <TaskVoiceRecorder
        disabled={isOff}
        busy={voice.isPending}
        onRecorded={(file, durationMs) => voice.mutate({ file, durationMs })}
        onError={notifyError}
      />
      <Chip
        title={isSending ? 'Отправка…' : '📎 Файл'}
        disabled={isOff || isSending || voice.isPending}
        onPress={attach}
      />
      {files.error && (
        <AppText kind="caption" tone="dangerText" numberOfLines={2} style={styles.failure}>
          {files.error}
        </AppText>
      )}
    </View>
  );
}

/** The only part that a keystroke redraws. */
function SendRow({ s, mayWrite }: PartProps) {
  const { colors, isDark } = useAppTheme();
  const styles = stylesOf(colors);
  const { msg, setMsg, editingMessageId, replyToMessage, sendMessageM } = s;
  const text = useStore(msg);
  const isOff = !mayWrite || text.trim() === '' || sendMessageM.isPending;

  const input = useRef<TextInput>(null);
  useEffect(() => {
    if (editingMessageId || replyToMessage) input.current?.focus();
  }, [editingMessageId, replyToMessage]);

  const placeholder = editingMessageId ? 'Измените текст…' : 'Сообщение…';
  return (
    <View style={styles.sendRow}>
      <TextInput
        ref={input}
        multiline
        editable={mayWrite}
        value={text}
        onChangeText={setMsg}
        placeholder={placeholder}
        accessibilityLabel={placeholder}
        placeholderTextColor={colors.textMuted}
        keyboardAppearance={isDark ? 'dark' : 'light'}
        selectionColor={colors.brand500}
        style={[styles.input, growing, !mayWrite && styles.off]}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={editingMessageId ? 'Сохранить сообщение' : 'Отправить сообщение'}
        disabled={isOff}
        onPress={() => sendMessageM.mutate()}
        style={({ pressed }) => [styles.send, pressed && styles.pressed, isOff && styles.off]}
      >
        <Text allowFontScaling={false} style={styles.sendSign}>
          {editingMessageId ? '✓' : '➤'}
        </Text>
      </Pressable>
    </View>
  );
}

// The phone's fields grow with their text by themselves.
const growing =
  Platform.OS === 'web' ? ({ fieldSizing: 'content', outlineStyle: 'none' } as object) : null;

const stylesOf = themedStyles((colors) => ({
  composer: {
    gap: space.s,
    paddingHorizontal: space.m,
    paddingVertical: space.s,
    borderTopWidth: 1,
    borderTopColor: colors.border,
    backgroundColor: colors.headerSurface,
  },
  attachRow: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  failure: { flexShrink: 1 },
  mode: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: space.s,
    borderLeftWidth: 3,
    borderLeftColor: colors.brand600,
  },
  modeText: { flex: 1 },
  modeTitle: { ...type.second, fontWeight: '600', color: colors.brand600 },
  sendRow: { flexDirection: 'row', alignItems: 'flex-end', gap: space.s },
  input: {
    flex: 1,
    minHeight: control.small,
    maxHeight: 132,
    paddingHorizontal: space.l,
    paddingVertical: 10,
    borderRadius: control.small / 2,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surfaceMuted,
    color: colors.text,
    fontSize: 16,
    textAlignVertical: 'center',
  },
  send: {
    width: control.small,
    height: control.small,
    borderRadius: control.small / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.brand600,
  },
  sendSign: { fontSize: 18, lineHeight: 22, fontWeight: '600', color: '#ffffff' },
  pressed: { opacity: 0.75 },
  off: { opacity: 0.5 },
}));
