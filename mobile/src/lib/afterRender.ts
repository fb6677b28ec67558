/**
 * For what counts from the moment when a response can be seen. The query client waits for a frame
 * before it is rendered, and a phone that is busy rendering calls the timer afterwards.
 */
export const afterRender = (then: () => void) => setTimeout(then, 40);
