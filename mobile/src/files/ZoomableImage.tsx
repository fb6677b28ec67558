import { useState } from 'react';
import { Animated, type GestureResponderEvent, StyleSheet, View } from 'react-native';

const MAX_SCALE = 6;
const DOUBLE_TAP_SCALE = 2.5;
const DOUBLE_TAP_MS = 300;
const TAP_REACH = 12;
// Laid out larger than shown: the system decodes a photo for its layout, and zoomed in it has to
// stay sharp.
const OVERSIZE = 2;

type Place = { scale: number; x: number; y: number };
type Point = { x: number; y: number };
type Fingers = { center: Point; spread: number; fingers: number };
/** Where the picture was when these fingers took it. */
type Hold = Fingers & { place: Place };

const HOME: Place = { scale: 1, x: 0, y: 0 };
const clamp = (value: number, limit: number) => Math.max(-limit, Math.min(limit, value));

/** Follows the fingers: two pinch and move, one moves, a double tap zooms in and out. */
function createZoom() {
  const scale = new Animated.Value(1 / OVERSIZE);
  const offset = new Animated.ValueXY();
  let size = { width: 0, height: 0 };
  let place = HOME;
  let held: Hold = { place, center: { x: 0, y: 0 }, spread: 0, fingers: 0 };
  let moved = false;
  let lastTapAt = 0;

  /** Where the fingers are, measured from the middle of the view. */
  const readFingers = ({ nativeEvent: { touches } }: GestureResponderEvent): Fingers | null => {
    const [a, b] = touches;
    if (!a) return null;
    const other = b ?? a;
    const center = {
      x: (a.locationX + other.locationX) / 2 - size.width / 2,
      y: (a.locationY + other.locationY) / 2 - size.height / 2,
    };
    const spread = Math.hypot(a.locationX - other.locationX, a.locationY - other.locationY);
    return { center, spread, fingers: b ? 2 : 1 };
  };

  const moveTo = (target: Place, animated = false) => {
    const zoomed = Math.max(1, Math.min(MAX_SCALE, target.scale));
    place = {
      scale: zoomed,
      x: clamp(target.x, (size.width * (zoomed - 1)) / 2),
      y: clamp(target.y, (size.height * (zoomed - 1)) / 2),
    };
    const { x, y } = place;
    if (!animated) {
      scale.setValue(zoomed / OVERSIZE);
      offset.setValue({ x, y });
      return;
    }
    const options = { duration: 200, useNativeDriver: false };
    Animated.parallel([
      Animated.timing(scale, { toValue: zoomed / OVERSIZE, ...options }),
      Animated.timing(offset, { toValue: { x, y }, ...options }),
    ]).start();
  };

  /** The point of the picture that was under `from` comes to lie under `to`. */
  const zoomAt = (start: Place, from: Point, to: Point, wanted: number): Place => {
    const zoomed = Math.max(1, Math.min(MAX_SCALE, wanted));
    const ratio = zoomed / start.scale;
    return {
      scale: zoomed,
      x: to.x - ratio * (from.x - start.x),
      y: to.y - ratio * (from.y - start.y),
    };
  };

  return {
    transform: [{ translateX: offset.x }, { translateY: offset.y }, { scale }],
    handlers: {
      onLayout: ({ nativeEvent }: { nativeEvent: { layout: typeof size } }) => {
        size = nativeEvent.layout;
      },
      onStartShouldSetResponder: () => true,
      onResponderGrant: (event: GestureResponderEvent) => {
        const fingers = readFingers(event);
        if (fingers) held = { place, ...fingers };
        moved = false;
      },
      onResponderMove: (event: GestureResponderEvent) => {
        const now = readFingers(event);
        if (!now) return;
        const { center, spread, fingers } = now;
        const way = Math.hypot(center.x - held.center.x, center.y - held.center.y);
        if (fingers !== held.fingers || (!moved && way > TAP_REACH)) {
          held = { place, ...now };
          moved = true;
        } else if (moved) {
          const stretch = fingers > 1 ? spread / held.spread : 1;
          moveTo(zoomAt(held.place, held.center, center, held.place.scale * stretch));
        }
      },
      onResponderRelease: () => {
        if (moved) return;
        const isDoubleTap = Date.now() - lastTapAt < DOUBLE_TAP_MS;
        lastTapAt = isDoubleTap ? 0 : Date.now();
        if (!isDoubleTap) return;
        const { center } = held;
        moveTo(place.scale > 1 ? HOME : zoomAt(place, center, center, DOUBLE_TAP_SCALE), true);
      },
    },
  };
}

type ZoomableImageProps = { uri: string; label: string; onError: () => void };

/** An image that fits its place whole and can be zoomed. */
export function ZoomableImage({ uri, label, onError }: ZoomableImageProps) {
  const [zoom] = useState(createZoom);
  return (
    <View style={[styles.place, KEEP_PAGE_STILL]} {...zoom.handlers}>
      <Animated.Image
        // Another file may have taken the place of one that the system still remembers by its URL.
        source={{ uri, cache: 'reload' }}
        accessibilityLabel={label}
        resizeMode="contain"
        onError={onError}
        style={[styles.image, { transform: zoom.transform }]}
      />
    </View>
  );
}

// A browser would zoom its whole page; the phone does not know the property.
const KEEP_PAGE_STILL: object = { touchAction: 'none' };

const styles = StyleSheet.create({
  // Touches are measured from this view, never from the picture that moves inside it.
  place: { flex: 1, overflow: 'hidden', pointerEvents: 'box-only' },
  image: {
    position: 'absolute',
    left: `${-50 * (OVERSIZE - 1)}%`,
    top: `${-50 * (OVERSIZE - 1)}%`,
    width: `${100 * OVERSIZE}%`,
    height: `${100 * OVERSIZE}%`,
  },
});
