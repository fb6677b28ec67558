import type { GestureResponderEvent } from 'react-native';

type Tap = { x: number; y: number; at: number };

const DOUBLE_TAP_MS = 500;
/** Less than the height of any row, so a tap on the neighbouring row never counts. */
const SAME_SPOT = 20;

let currentTap: Tap | null = null;
let lastRowTap: (Tap & { rowId: string }) | null = null;
const lastTapOf = new WeakMap<object, Tap>();

const isDoubleTap = (first: Tap, second: Tap) =>
  Math.abs(second.at - first.at) < DOUBLE_TAP_MS &&
  Math.hypot(second.x - first.x, second.y - first.y) < SAME_SPOT;

/** Runs a button's handler so that the action it starts can tell where the finger was. */
export function handleTap(event: GestureResponderEvent | undefined, onPress: () => void) {
  const { pageX: x, pageY: y } = event?.nativeEvent ?? {};
  // A keyboard or a screen reader presses without a position.
  currentTap = x && y ? { x, y, at: Date.now() } : null;
  try {
    onPress();
  } finally {
    currentTap = null;
  }
}

/**
 * True for the second half of a double tap whose first half removed a row: the next row has slid
 * under the finger, and the user never meant it.
 */
export function hitsShiftedRow(rowId: string): boolean {
  const tap = currentTap;
  if (!tap) return false;
  const last = lastRowTap;
  if (last !== null && last.rowId !== rowId && isDoubleTap(last, tap)) return true;
  lastRowTap = { ...tap, rowId };
  // A bulk action starts several rows with this one tap; the others need no check.
  currentTap = null;
  return false;
}

/** True for the second half of a double tap whose first half has started this action. */
export function repeatsTap(action: object): boolean {
  if (!currentTap) return false;
  const last = lastTapOf.get(action);
  if (last && isDoubleTap(last, currentTap)) return true;
  lastTapOf.set(action, currentTap);
  return false;
}
