import Mic from 'lucide-react-native/icons/mic';
import Square from 'lucide-react-native/icons/square';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { IconButton } from '@/components/controls/IconButton';
import { control } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import type { Dictation } from './state/useDictation';

type VoiceButtonProps = { dictation: Dictation; disabled: boolean };

export function AdvisorVoiceToTextButton({ dictation, disabled }: VoiceButtonProps) {
  const { colors } = useAppTheme();
  // Never disabled: the user must always be able to turn the microphone off.
  if (dictation.isRecording) {
    return (
      <IconButton
        icon={Square}
        label="Остановить запись"
        tone="dangerText"
        onPress={dictation.finish}
      />
    );
  }
  if (dictation.isTranscribing) {
    return (
      <ActivityIndicator
        accessibilityLabel="Голосовой ввод"
        color={colors.brand600}
        style={styles.spinner}
      />
    );
  }
  return (
    <IconButton
      icon={Mic}
      label="Голосовой ввод"
      tone="textMuted"
      disabled={disabled}
      onPress={dictation.start}
    />
  );
}

const styles = StyleSheet.create({ spinner: { width: control.small, height: control.small } });
