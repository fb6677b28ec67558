import type { GestureResponderEvent } from 'react-native';

type Tap = { x: number; y: number; at: number };
type SeenTap = Tap & { viewNumber: number };

const DOUBLE_TAP_MS = 500;
/** How long it takes to see that something else is under the finger. */
const SEEN_AFTER_MS = 300;
/** The same for a finger that taps on, which has to stop first. */
const NOTICED_AFTER_MS = 1_000;
/** Whoever taps on for longer has seen the change, and means the next row. */
const TAPS_ON_MS = 2_000;
/** Less than the height of any row, so a tap on the neighbouring row never counts. */
const SAME_SPOT = 20;
/** A finger that taps on strays further, as it does not aim again. */
const STRAYS = 26;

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

let viewNumber = 0;
let lastTouch: SeenTap | null = null;
let touchBefore: SeenTap | null = null;
/** The last touch, which a control may be about to report as a press. */
let unreported: { tap: Tap; isRefused: boolean; goesOn: boolean } | null = null;
/** The last tap of a finger that still taps on after the end of an action, and since when it does. */
let lastTapOn: (Tap & { since: number }) | null = null;
let lastPress: Tap | null = null;
let lastEarlyTap: Tap | null = null;
/** The press whose action has just ended. */
let unnoticed: Tap | null = null;
let pressBeforeAct: Tap | null = null;
let pressOfLastAction: Tap | null = null;
/** The press whose action still runs. */
let pressRunning: Tap | null = null;
let scrolls = 0;

const isSameSpot = (first: Tap, second: Tap, within = SAME_SPOT) =>
  Math.hypot(second.x - first.x, second.y - first.y) < within;

const isDoubleTap = (first: Tap, second: Tap) =>
  Math.abs(second.at - first.at) < DOUBLE_TAP_MS && isSameSpot(first, second);

/** To be called when a modal, a screen or a section has appeared or gone, whatever caused it. */
export function noteNewView() {
  viewNumber++;
}

/** For the touches of a control that takes no tap: see `EarlyTaps`. */
export function noteEarlyTap({ nativeEvent }: GestureResponderEvent) {
  const { timestamp, timeStamp }: Touch = nativeEvent;
  // In a browser only the finger has a place.
  const { pageX, pageY } = nativeEvent.changedTouches[0] ?? nativeEvent;
  lastEarlyTap = tapOf({ pageX, pageY, timestamp, timeStamp });
}

/** To be called when the user types or goes back: the next tap is meant, as for the next message. */
export function noteAct() {
  lastEarlyTap = null;
  unnoticed = null;
  lastTapOn = null;
  pressRunning = null;
  pressBeforeAct = lastPress;
}

/**
 * To be called when an action starts, and what it returns when that has ended. Nobody sees at once
 * that the button has become another one, and a finger that taps on sees it even later.
 */
export function watchFinger() {
  const press = lastPress;
  pressOfLastAction = press;
  pressRunning = press;
  const scrollsBefore = scrolls;
  return () => {
    if (pressRunning === press) pressRunning = null;
    // Whoever has typed, gone back or pressed something else since means the next tap.
    if (!press || press === pressBeforeAct) return;
    if (!lastPress || !isSameSpot(press, lastPress, STRAYS)) return;
    const tapsOn = [lastTouch, lastEarlyTap].some(
      (tap) => tap && tap.at > press.at && isSameSpot(press, tap, STRAYS),
    );
    // So does whoever has scrolled, unless that was the slip of a finger that taps on.
    const isSlip = tapsOn && press === pressOfLastAction;
    if (scrolls !== scrollsBefore && !isSlip) return;
    restUnder(press, tapsOn ? NOTICED_AFTER_MS : SEEN_AFTER_MS);
  };
}

/**
 * To be called when the rows of a list have moved: another one may lie now where the finger has pressed
 * a row whose change still runs.
 */
export function noteRowsMoved() {
  // Whoever has pressed something else since means the next tap: the answer about the next row.
  if (pressRunning && lastPress && isSameSpot(pressRunning, lastPress, STRAYS)) {
    restUnder(pressRunning, NOTICED_AFTER_MS);
  }
}

function restUnder(press: Tap, ms: number) {
  unnoticed = press;
  const forget = () => {
    if (unnoticed === press) unnoticed = null;
  };
  // The next frame shows the change, which may take a slow phone a while.
  requestAnimationFrame(() => setTimeout(forget, ms));
}

/**
 * Called once for each touch of the screen. True for the second half of a double tap whose first
 * half has opened or closed something, and for the first tap of a finger that taps on: the user never
 * meant what lies under it now.
 */
export function hitsNewView(touch: Touch): boolean {
  const tap = tapOf(touch);
  if (!tap) return false;
  const last = lastTouch;
  // Whoever has tapped elsewhere means the next tap, as after filling in what a button lacked.
  const isHere = (one: Tap | null) => one !== null && isSameSpot(one, tap, STRAYS);
  if (!isHere(lastEarlyTap)) lastEarlyTap = null;
  if (!isHere(unnoticed)) unnoticed = null;
  if (!isHere(lastTapOn)) lastTapOn = null;
  const isRecent = (one: Tap | null) =>
    one !== null && isHere(one) && tap.at - one.at < NOTICED_AFTER_MS;
  const isTooSoon = isRecent(lastEarlyTap) || unnoticed !== null;
  const isRefused =
    isTooSoon || (last !== null && last.viewNumber !== viewNumber && isDoubleTap(last, tap));
  // Only where an action has ended: whoever taps through slow pages means each tap.
  const begins = unnoticed !== null && [last, lastEarlyTap].some(isRecent);
  const since = begins || !lastTapOn ? tap.at : lastTapOn.since;
  const goesOn = begins || (isRecent(lastTapOn) && tap.at - since < TAPS_ON_MS);
  unreported = { tap, isRefused, goesOn };
  touchBefore = last;
  if (goesOn) lastTapOn = { ...tap, since };
  if (!isRefused) lastTouch = { ...tap, viewNumber };
  return isRefused;
}

/**
 * For a touch that has become a scroll: it is no tap, neither on a button nor on a disabled one, and
 * whoever has scrolled sees what lies under the finger now.
 */
export function forgetTouch() {
  // One that began elsewhere was no slip of a finger that taps on.
  const isSlip = lastTouch && touchBefore && isSameSpot(lastTouch, touchBefore);
  lastTouch = isSlip ? touchBefore : null;
  lastEarlyTap = null;
  unnoticed = null;
  lastTapOn = null;
  scrolls++;
}

/**
 * For the `onPress` of a control: leaves out the second half of a double tap. It would turn a tick
 * back, send a form that the first half has emptied, or hit what has taken the control's place:
 * "Восстановить" after "В архив", or the next row's "Удалить".
 */
export const onTap = (handler: () => void) => (event?: GestureResponderEvent) => {
  const tap = tapOf(event?.nativeEvent ?? {});
  if (!tap || !unreported?.isRefused) runTap(tap, handler);
};

/**
 * The same for a button, which also ignores the later taps of a finger that taps on: a slow one would
 * still delete every other row.
 */
export const onButtonTap = (handler: () => void) => (event?: GestureResponderEvent) => {
  const tap = tapOf(event?.nativeEvent ?? {});
  if (!tap || !unreported?.goesOn) onTap(handler)(event);
};

/**
 * The same for a native switch. It turns by itself, even under a touch that was refused, and tells
 * no place. A change that is ignored here makes it turn back.
 */
export function handleSwitch(onChange: () => void) {
  const touch = unreported;
  unreported = null;
  if (!touch?.isRefused) runTap(touch?.tap ?? null, onChange);
}

function runTap(tap: Tap | null, onPress: () => void) {
  if (tap && lastPress && isDoubleTap(lastPress, tap)) return;
  lastPress = tap;
  onPress();
}
