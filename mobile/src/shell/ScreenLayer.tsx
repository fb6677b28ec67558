import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { ScreenStack, ScreenStackItem } from 'react-native-screens';

export type ScreenLayerProps = {
  id: string;
  /** How many screens lie above this one. */
  depth: number;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** The frame of the layers. */
export const ScreenLayers = ({ children }: { children: ReactNode }) => (
  <ScreenStack style={styles.fill}>{children}</ScreenStack>
);

const NO_HEADER = { hidden: true };

/** A screen of the phone's own stack, which fades it in and out and hides what it covers. */
export const ScreenLayer = ({ id, depth, style, children }: ScreenLayerProps) => (
  <ScreenStackItem
    screenId={id}
    activityState={2}
    stackAnimation="fade"
    transitionDuration={140}
    // The navigation hears the back button.
    gestureEnabled={false}
    nativeBackButtonDismissalEnabled={false}
    // The screen below the focused one has to be there when that one fades out.
    shouldFreeze={depth > 1}
    aria-hidden={depth > 0}
    headerConfig={NO_HEADER}
    contentStyle={style}
    style={StyleSheet.absoluteFill}
  >
    {children}
  </ScreenStackItem>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
