import { useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { Chip } from '@/components/controls/Chips';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { space } from '@/theme/scale';
import { type PresentationWizardStep, WIZARD_STEPS } from '../presentationConstants';

type Props = { step: PresentationWizardStep; onChange: (step: PresentationWizardStep) => void };

/** Leaves a part of the previous chip in view. */
const LEAD = 96;

/** Six chips don't fit on a phone, so the row scrolls to the current one. */
export function StepChips({ step, onChange }: Props) {
  const row = useRef<ScrollView>(null);
  const [positions, setPositions] = useState<Record<number, number>>({});
  const position = positions[step] ?? 0;
  useEffect(() => {
    row.current?.scrollTo({ x: Math.max(0, position - LEAD), animated: false });
  }, [position]);
  return (
    <AppScrollView
      ref={row}
      horizontal
      accessibilityRole="tablist"
      contentContainerStyle={styles.chips}
    >
      {WIZARD_STEPS.map(({ id, label }) => (
        <View
          key={id}
          onLayout={({ nativeEvent: { layout } }) =>
            setPositions((known) => ({ ...known, [id]: layout.x }))
          }
        >
          <Chip
            role="tab"
            title={`${id}. ${label}`}
            selected={id === step}
            onPress={() => onChange(id)}
          />
        </View>
      ))}
    </AppScrollView>
  );
}

const styles = StyleSheet.create({
  chips: { gap: space.s, paddingHorizontal: space.l, paddingVertical: space.m },
});
