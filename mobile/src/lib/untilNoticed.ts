/**
 * To be awaited at the end of an action whose button takes it back from then on: on a slow line a
 * finger taps on until it has seen that, and the button is busy until then.
 */
export const untilNoticed = () => new Promise<void>((resolve) => setTimeout(resolve, 1_000));
