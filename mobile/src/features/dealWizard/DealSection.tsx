import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';

type DealSectionProps = {
  title: string;
  /** What is asked here, in one sentence. */
  question: string;
  /** Gets the distance from the top of the page. */
  onPlace?: (y: number) => void;
  children: ReactNode;
};

/** One step of the conversation: the question, below it the cards with the answer. */
export const DealSection = ({ title, question, onPlace, children }: DealSectionProps) => (
  <View onLayout={({ nativeEvent }) => onPlace?.(nativeEvent.layout.y)} style={styles.section}>
    <View>
      <AppText kind="cardTitle" accessibilityRole="header">
        {title}
      </AppText>
      <AppText kind="second" tone="textMuted">
        {question}
      </AppText>
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({ section: { gap: space.m, marginTop: space.s } });
