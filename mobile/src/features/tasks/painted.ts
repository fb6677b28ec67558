import { afterPaint } from '../../lib/afterPaint';

/** Awaited by requests that what is being drawn at the moment need not wait for. */
export const painted = () => new Promise<void>((resolve) => afterPaint(resolve));
