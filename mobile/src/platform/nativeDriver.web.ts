import type * as phone from './nativeDriver';

/** A browser has no such driver and would log a warning for every animation. */
export const NATIVE_DRIVER: typeof phone.NATIVE_DRIVER = false as true;
