import type { GestureResponderEvent } from 'react-native';
import { afterRender } from './afterRender';
import { forgetFrames, isMissed, type Spot, takesTaps } from './framesBefore';
import { watchResponses } from './watchResponses';

const DOUBLE_TAP_MS = 500;
/** How long it takes to see that something else is under the finger. */
const SEEN_AFTER_MS = 250;
/** The same for a finger that taps on, unless it stops in between. */
const NOTICED_AFTER_MS = 2_500;
const STOPPED_AFTER_MS = 1_000;
/** Less than the height of any row, so the neighbouring row is another spot. */
const SAME_SPOT = 26;

/** A finger that taps at one spot. */
type Finger = {
  x: number;
  y: number;
  /** Its last tap, and the last one that counted. */
  at: number;
  countedAt: number;
  /** How many of the actions that it has started still run. */
  running: number;
  /** Its taps in a row that came while they ran, or too soon after. */
  early: number;
  /** Something else has come to lie under it: until when that can't be seen, and is hardly noticed. */
  unseenUntil: number;
  unnoticedUntil: number;
};

const UNTOUCHED = { running: 0, early: 0, unseenUntil: 0, unnoticedUntil: 0 };

let finger: Finger | null = null;
/** Of the last touch: a control that reports it as a press doesn't act. */
let isRefused = false;
let hasMissed = false;

/** Called for each touch of the screen, also on what takes no tap. */
export function noteTouch(touch: Spot & { timestamp: number }) {
  // The event's own time is that of the finger: a busy phone handles it much later.
  const { pageX: x, pageY: y, timestamp: at } = touch;
  hasMissed = isMissed(touch);
  if (!finger || Math.hypot(x - finger.x, y - finger.y) >= SAME_SPOT) {
    finger = { ...UNTOUCHED, x, y, at, countedAt: at };
    isRefused = hasMissed;
    return;
  }
  const { running, early, countedAt, unseenUntil, unnoticedUntil } = finger;
  const hasStopped = at - finger.at >= STOPPED_AFTER_MS;
  const isDoubleTap = at - countedAt < DOUBLE_TAP_MS;
  const isThirdTap = !isDoubleTap && at - finger.at < DOUBLE_TAP_MS;
  const tapsOn = !hasStopped && (running > 0 || early > 0 || isThirdTap);
  const isTooSoon = Date.now() < unseenUntil || (tapsOn && Date.now() < unnoticedUntil);
  isRefused = isTooSoon || isDoubleTap || hasMissed;
  // A double tap doesn't make a finger that taps on, nor does one early tap after a pause.
  const isEarly = isRefused ? !hasStopped && (early > 0 || !isDoubleTap) : running > 0;
  finger.early = isEarly ? early + 1 : 0;
  Object.assign(finger, { x, y, at }, !isRefused && { countedAt: at });
}

/** For a touch that has become a scroll: whoever has scrolled sees what is under the finger now. */
export function forgetTouch() {
  forgetFrames();
  // Unless it was the slip of a finger that taps on.
  if (finger && finger.early > 1) finger.early--;
  else finger = null;
}

/** To be called when the user types or goes back: the next tap is meant, as for the next message. */
export function noteAct() {
  finger = null;
  hasMissed = false;
}

/** For a field, which the system focuses: whether the last touch was meant for something else. */
export const isFocusMissed = () => hasMissed;

/**
 * For what a tap has started. Nobody sees at once that it has ended and the button has become another
 * one, and a finger that taps on sees it even later.
 */
export function watchFinger(action: Promise<unknown>) {
  const starter = finger;
  if (!starter) return;
  starter.running++;
  const noteEnd = () => {
    starter.running--;
    noteChange(starter);
    // The finger may have pressed the next row meanwhile, which moves up now.
    noteRowsMoved();
  };
  action.then(noteEnd, noteEnd);
}

/** Another row may lie now where the finger has pressed one whose change still runs. */
export function noteRowsMoved() {
  if (finger?.running) noteChange(finger);
}

watchResponses(
  (data) => data,
  (query, now, before) => {
    if (now !== before && query.isActive()) noteRowsMoved();
  },
);

function noteChange(one: Finger) {
  one.unseenUntil = Infinity;
  afterRender(() => {
    const now = Date.now();
    one.unseenUntil = now + SEEN_AFTER_MS;
    // Whoever has tapped on since an earlier change has noticed that by now.
    if (one.unnoticedUntil < now) one.unnoticedUntil = now + NOTICED_AFTER_MS;
  });
}

/**
 * For the `onPress` of a control: leaves out the second half of a double tap, and the later taps of a
 * finger that taps on. They would turn a tick back, send a form that the first tap has emptied, or hit
 * what has taken the control's place: "Восстановить" after "В архив", or the next row's "Удалить".
 */
export const onTap = (handler: () => void) => ({
  ref: takesTaps,
  onPress: (event?: GestureResponderEvent) => {
    // A keyboard or a screen reader presses without a position.
    if (event?.nativeEvent?.pageX && isRefused) return;
    const runningBefore = finger?.running;
    handler();
    afterRender(forgetFrames);
    // It has started nothing, so it may have opened a question: the answer is meant, though it lies at
    // the same spot and an earlier action still runs.
    if (finger && finger.running === runningBefore) finger = { ...finger, ...UNTOUCHED };
  },
});

/**
 * The same for a native switch, which tells no place. It turns by itself, even under a touch that was
 * refused: a change that is ignored here makes it turn back.
 */
export function handleSwitch(onChange: () => void) {
  if (!isRefused) onChange();
  isRefused = false;
}
