import { StyleSheet, View, type ViewStyle } from 'react-native';
import type * as phone from './AiShimmer';

// The browser moves it by itself: from JavaScript it would cost every frame of every screen.
export const AiShimmer: typeof phone.AiShimmer = ({ style }) =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? (
    <View />
  ) : (
    <View style={[styles.moving, style]} />
  );

const at = (x: number) => ({ transform: `translateX(${x}px) rotate(18deg)` });

const styles = StyleSheet.create({
  moving: {
    pointerEvents: 'none',
    animationKeyframes: { from: at(-36), to: at(36) },
    animationDuration: '1.6s',
    animationTimingFunction: 'ease-in-out',
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
  } as ViewStyle,
});
