import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import { space } from '@/theme/scale';

type DealSectionProps = {
  title: string;
  /** The one-sentence prompt under the title. */
  question: string;
  /** Receives the section's offset from the top of the page. */
  onOffset?: (y: number) => void;
  children: ReactNode;
};

/** One step of the wizard: its title, a prompt and its cards. */
export const DealSection = ({ title, question, onOffset, children }: DealSectionProps) => (
  <View onLayout={({ nativeEvent }) => onOffset?.(nativeEvent.layout.y)} style={styles.section}>
    <View>
      <AppText kind="cardTitle" accessibilityRole="header">
        {title}
      </AppText>
      <Hint>{question}</Hint>
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({ section: { gap: space.m, marginTop: space.s } });
