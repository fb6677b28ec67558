import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';
import { Button } from './Button';

type PagerProps = {
  onBack: () => void;
  onForward: () => void;
  hasBack: boolean;
  hasForward: boolean;
  /** Between the buttons: "11–20 из 54". */
  text?: string;
  mutedText?: boolean;
  backTitle?: string;
  forwardTitle?: string;
};

export function Pager({
  onBack,
  onForward,
  hasBack,
  hasForward,
  text,
  mutedText,
  backTitle = 'Назад',
  forwardTitle = 'Вперёд',
}: PagerProps) {
  return (
    <View style={styles.row}>
      <Button
        small
        isRepeated
        variant="outline"
        icon={ChevronLeft}
        title={backTitle}
        disabled={!hasBack}
        onPress={onBack}
      />
      {text ? (
        <AppText
          kind="caption"
          tone={mutedText ? 'textMuted' : 'textSecondary'}
          style={styles.text}
        >
          {text}
        </AppText>
      ) : null}
      <Button
        small
        isRepeated
        variant="outline"
        icon={ChevronRight}
        iconAfter
        title={forwardTitle}
        disabled={!hasForward}
        onPress={onForward}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    alignItems: 'center',
    gap: space.s,
  },
  text: { flex: 1, textAlign: 'center' },
});
