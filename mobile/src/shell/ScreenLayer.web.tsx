import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenLayerProps } from './ScreenLayer';

type Phone = typeof import('./ScreenLayer');

export const ScreenLayers: Phone['ScreenLayers'] = ({ children }: { children: ReactNode }) => (
  <View style={styles.fill}>{children}</View>
);

// A covered screen keeps its layout: with `display: none` its rows would measure as zero high.
export const ScreenLayer: Phone['ScreenLayer'] = ({ depth, style, children }: ScreenLayerProps) => (
  <View
    aria-hidden={depth > 0}
    style={[StyleSheet.absoluteFill, style, depth > 0 && (HIDDEN as object)]}
  >
    {children}
  </View>
);

const HIDDEN = { contentVisibility: 'hidden' };

const styles = StyleSheet.create({ fill: { flex: 1 } });
