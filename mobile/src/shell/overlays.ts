/** The overlays of the shell, in the order in which the back button closes them. */
export const OVERLAYS = [
  'drawer',
  'advisor',
  'help',
  'support',
  'reminders',
  'bell',
  'more',
] as const;

export type Overlay = (typeof OVERLAYS)[number];
export type OverlayFlags = Record<Overlay, boolean>;

/** Opens one overlay, or none, and closes those that it does not share the screen with. */
export type ShowOverlay = (opened: Overlay | null, ...closed: Overlay[]) => void;
