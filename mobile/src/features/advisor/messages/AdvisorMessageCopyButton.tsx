import Check from 'lucide-react-native/icons/check';
import Copy from 'lucide-react-native/icons/copy';
import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { IconButton } from '@/components/controls/IconButton';
import { copyText } from '@/platform/clipboard';
import { NATIVE_DRIVER } from '@/platform/nativeDriver';
import { extractErrorMessage, notifyError, notifyInfo } from '@/toast';

async function copyAdvisorMessage(content: string) {
  if (!content.trim()) return false;
  try {
    await copyText(content);
    notifyInfo('Сообщение скопировано');
    return true;
  } catch (error) {
    notifyError(extractErrorMessage(error, 'Не удалось скопировать'));
    return false;
  }
}

export function AdvisorMessageCopyButton({ content }: { content: string }) {
  // Counted, so that a second copy restarts the confirmation.
  const [copies, setCopies] = useState(0);
  const [opacity] = useState(() => new Animated.Value(1));
  const [scale] = useState(() => new Animated.Value(1));
  useEffect(() => {
    if (copies === 0) return;
    const fade = (toValue: number, duration: number) =>
      Animated.timing(opacity, { toValue, duration, useNativeDriver: NATIVE_DRIVER });
    const spring = (toValue: number, friction: number) =>
      Animated.spring(scale, { toValue, friction, useNativeDriver: NATIVE_DRIVER });
    Animated.parallel([
      Animated.sequence([fade(0.25, 70), fade(1, 100), fade(0.3, 70), fade(1, 110)]),
      Animated.sequence([spring(1.2, 4), spring(1, 6)]),
    ]).start();
    const timer = setTimeout(() => setCopies(0), 1000);
    return () => {
      clearTimeout(timer);
      opacity.setValue(1);
      scale.setValue(1);
    };
  }, [copies, opacity, scale]);
  return (
    <Animated.View style={{ opacity, transform: [{ scale }] }}>
      <IconButton
        icon={copies > 0 ? Check : Copy}
        label={copies > 0 ? 'Скопировано' : 'Скопировать сообщение'}
        tone={copies > 0 ? 'successText' : 'textMuted'}
        size={18}
        onPress={async () => {
          if (await copyAdvisorMessage(content)) setCopies((count) => count + 1);
        }}
      />
    </Animated.View>
  );
}
