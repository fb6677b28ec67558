type Box = { left: number; top: number; height: number };

/** Where a view lies on the screen, at once. Both the phone's views and a browser's can tell. */
export const boxOf = (view: unknown): Box =>
  (view as { getBoundingClientRect(): Box }).getBoundingClientRect();
