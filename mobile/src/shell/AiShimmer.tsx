import { useEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';

const SWEEP = 36;
const SWEEP_MS = 1600;

/** A band of light that moves to and fro. */
export function AiShimmer({ style }: { style: StyleProp<ViewStyle> }) {
  const [sweep] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const run = (toValue: number) =>
      Animated.timing(sweep, {
        toValue,
        duration: SWEEP_MS,
        easing: Easing.inOut(Easing.quad),
        useNativeDriver: true,
        // Long lists render their next rows when no interaction runs, and this one never ends.
        isInteraction: false,
      });
    const loop = Animated.loop(Animated.sequence([run(1), run(0)]));
    loop.start();
    return () => loop.stop();
  }, [sweep]);
  const translateX = sweep.interpolate({ inputRange: [0, 1], outputRange: [-SWEEP, SWEEP] });
  return (
    <Animated.View
      pointerEvents="none"
      style={[style, { transform: [{ translateX }, { rotate: '18deg' }] }]}
    />
  );
}
