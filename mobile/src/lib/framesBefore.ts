import { afterRender } from './afterRender';

/** How long a finger is aimed before it taps. */
const AIMING_MS = 300;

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

type Look = { frames: Map<Element, Frame | undefined>; movesMs: number };

/** Where everything lay when a finger that taps now may have been aimed. */
const looks = new Set<Look>();
/** The look of what is still on the screen. */
let current: Look | null = null;
let timer: ReturnType<typeof setTimeout>;

/** To be called before something on the screen moves by itself, with the time that it moves. */
export function keepFrames(movesMs = 0) {
  current ??= {
    frames: new Map([...views].map((view) => [view, view.getBoundingClientRect?.()])),
    movesMs,
  };
  const look = current;
  look.movesMs = Math.max(look.movesMs, movesMs);
  looks.add(look);
  clearTimeout(timer);
  timer = afterRender(() => {
    current = null;
    setTimeout(() => looks.delete(look), look.movesMs + AIMING_MS);
  });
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
  return [...looks].some(({ frames }) => {
    return !covers(frames.get(view), spot) && [...frames.values()].some((it) => covers(it, spot));
  });
}
