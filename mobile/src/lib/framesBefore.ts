import { afterRender } from './afterRender';

/** How long a finger is aimed before it taps, and what a slow phone takes to show a change. */
const AIMING_MS = 350;

// Both the phone's views and a browser's have these.
type Frame = { left: number; top: number; right: number; bottom: number };
type Element = Partial<{ getBoundingClientRect(): Frame; parentElement: Element | null }>;

export type Spot = { pageX: number; pageY: number; target?: unknown };

const covers = (frame: Frame | undefined, { pageX, pageY }: Spot) =>
  frame && frame.left <= pageX && pageX < frame.right && frame.top <= pageY && pageY < frame.bottom;

/** Everything on the screen that takes taps. */
const views = new Set<Element>();

/** The ref of a view that takes taps. */
export function takesTaps(view: object | null) {
  if (view) views.add(view);
  return () => void views.delete(view as Element);
}

type Look = Map<Element, Frame | undefined>;

/** Where everything lay when a finger that taps now may have been aimed. */
const looks = new Set<Look>();
/** The look of what is still on the screen. */
let current: Look | null = null;
let timer: ReturnType<typeof setTimeout>;

function keepLook() {
  const look = new Map([...views].map((view) => [view, view.getBoundingClientRect?.()] as const));
  looks.add(look);
  return look;
}

/** To be called before anything on the screen can move by itself. */
export function keepFrames() {
  const look = current ?? keepLook();
  current = look;
  clearTimeout(timer);
  timer = afterRender(() => {
    current = null;
    setTimeout(() => looks.delete(look), AIMING_MS);
  });
}

/** The same for what slides slowly from where it is now. */
export function keepFramesOfSlide(slideMs: number) {
  const look = keepLook();
  setTimeout(() => looks.delete(look), slideMs + AIMING_MS);
}

/** To be called when the user has changed the screen: nobody is aimed at what was there before. */
export function forgetFrames() {
  current = null;
  looks.clear();
}

/** Whether a tap was meant for something else, which has just gone or moved away from this spot. */
export function isMissed(spot: Spot) {
  if (looks.size === 0) return false;
  let view = spot.target as Element | null | undefined;
  while (view && !views.has(view)) view = view.parentElement;
  if (!view) return false;
  const now = view.getBoundingClientRect?.();
  return [...looks].some((frames) => {
    const before = frames.get(view);
    // A control also takes taps a little beside its frame.
    const wasThere =
      covers(before, spot) || (before?.top === now?.top && before?.left === now?.left);
    // What lay in front of it has gone with a dialog, or with a change of the row.
    const isOther = (one: Element) => !wasThere || !views.has(one);
    return [...frames].some(([one, frame]) => covers(frame, spot) && isOther(one));
  });
}
