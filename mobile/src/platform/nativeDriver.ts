/** Animations of transforms and opacity run beside the app's logic on the phone. */
export const NATIVE_DRIVER = true;
