/** Animations of transforms and opacity run off the JavaScript thread on the phone. */
export const NATIVE_DRIVER = true;
