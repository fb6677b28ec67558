/**
 * For what counts from the moment when a response can be seen. The query client waits for a frame
 * before it is rendered, and a phone that is busy rendering calls the timer afterwards.
 */
export const afterRender = (then: () => void) => setTimeout(then, 40);

/**
 * For a save whose form drops the typed text: the field would show the old one until the saved record
 * is rendered, and the cursor would jump to its end.
 */
export const untilRendered = () => new Promise<void>((resolve) => void afterRender(resolve));
