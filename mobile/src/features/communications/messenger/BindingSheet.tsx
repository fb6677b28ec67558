import { Platform, StyleSheet, Text } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ErrorText } from '@/components/display/ErrorText';
import { Hint } from '@/components/display/Hint';
import { FormText } from '@/components/fields/FormFields';
import { AppModal } from '@/components/modals/AppModal';
import { useFormSelector } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { channelLabel } from '../commLabels';
import { InsetBox } from '../InsetBox';
import type { ContactThreads } from './useContactThreads';

export function BindingSheet({ state }: { state: ContactThreads }) {
  const { channel, isSheetOpen, setSheetOpen, chatForm, bindChatM, bindCode, codeM } = state;
  const hasChatId = useFormSelector(chatForm, ({ chatId }) => chatId.trim() !== '');
  const title = `Привязка ${channelLabel(channel)}`;
  return (
    <AppModal
      visible={isSheetOpen}
      variant="sheet"
      label={title}
      style={styles.sheet}
      onClose={() => setSheetOpen(false)}
    >
      <AppText kind="cardTitle" accessibilityRole="header">
        {title}
      </AppText>
      <Hint>Укажите chat id или сгенерируйте код /start для клиента.</Hint>
      <FormText
        form={chatForm}
        name="chatId"
        placeholder={`Chat ID ${channelLabel(channel)}`}
        autoCapitalize="none"
        autoCorrect={false}
      />
      <Button
        wide
        title={bindChatM.isPending ? 'Привязка…' : 'Привязать chat id'}
        disabled={!hasChatId}
        action={bindChatM}
      />
      <ErrorText text={bindChatM.error} />
      <Button
        wide
        variant="outline"
        title={codeM.isPending ? 'Генерация…' : 'Код /start'}
        action={codeM}
      />
      <ErrorText text={codeM.error} />
      {bindCode ? (
        <InsetBox>
          <AppText selectable>
            Клиент: <Text style={styles.code}>/start {bindCode}</Text>
            {channel === 'max' && ' (или payload при старте бота)'}
          </AppText>
        </InsetBox>
      ) : null}
    </AppModal>
  );
}

const styles = StyleSheet.create({
  sheet: { gap: space.m },
  code: { fontFamily: Platform.select({ ios: 'Menlo', default: 'monospace' }), fontWeight: '700' },
});
