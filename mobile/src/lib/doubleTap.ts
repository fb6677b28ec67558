import type { GestureResponderEvent } from 'react-native';

type Tap = { x: number; y: number; at: number };

const DOUBLE_TAP_MS = 500;
/** Less than the height of any row, so a tap on the neighbouring row never counts. */
const SAME_SPOT = 20;

/** The part of a touch or press event that tells its place and time. */
type Touch = {
  pageX?: number;
  pageY?: number;
  timestamp?: number;
  /** The same in a browser's click. */
  timeStamp?: number;
};

// A keyboard or a screen reader presses without a position. The event's own time, where it has one,
// is that of the finger: a busy phone handles the second half of a double tap much later.
const tapOf = ({ pageX: x, pageY: y, timestamp, timeStamp }: Touch): Tap | null =>
  x && y ? { x, y, at: timestamp ?? timeStamp ?? Date.now() } : null;

let currentTap: Tap | null = null;
let viewNumber = 0;
let lastTouch: (Tap & { viewNumber: number }) | null = null;
let unreported: { tap: Tap; isRefused: boolean } | null = null;
let lastPress: (Tap & { title: string }) | null = null;
let lastRowTap: (Tap & { rowId: string }) | null = null;
const lastTapOf = new WeakMap<object, Tap>();

const isDoubleTap = (first: Tap, second: Tap) =>
  Math.abs(second.at - first.at) < DOUBLE_TAP_MS &&
  Math.hypot(second.x - first.x, second.y - first.y) < SAME_SPOT;

/** To be called when a modal, a screen or a section has appeared or gone, whatever caused it. */
export function noteNewView() {
  viewNumber++;
}

/**
 * Called once for each touch of the screen. True for the second half of a double tap whose first
 * half has opened or closed something: the user never meant what lies under the finger now.
 */
export function hitsNewView(touch: Touch): boolean {
  const tap = tapOf(touch);
  if (!tap) return false;
  const last = lastTouch;
  const isRefused = last !== null && last.viewNumber !== viewNumber && isDoubleTap(last, tap);
  unreported = { tap, isRefused };
  if (!isRefused) lastTouch = { ...tap, viewNumber };
  return isRefused;
}

/**
 * Runs a button's handler so that the action it starts can tell where the finger was. Two buttons
 * may take each other's place, such as "В архив" and "Восстановить": with `title`, the second half
 * of a double tap on the first doesn't press the second.
 */
export function handleTap(
  event: GestureResponderEvent | undefined,
  onPress: () => void,
  title?: string,
) {
  runTap(tapOf(event?.nativeEvent ?? {}), onPress, title);
}

/**
 * The same for a native switch. It turns by itself, even under a touch that was refused, and tells
 * no place. A change that is ignored here makes it turn back.
 */
export function handleSwitch(onChange: () => void, title: string) {
  const touch = unreported;
  unreported = null;
  if (!touch?.isRefused) runTap(touch?.tap ?? null, onChange, title);
}

function runTap(tap: Tap | null, onPress: () => void, title: string | undefined) {
  if (tap && title !== undefined) {
    const last = lastPress;
    if (last !== null && last.title !== title && isDoubleTap(last, tap)) return;
    lastPress = { ...tap, title };
  }
  currentTap = tap;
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
