/** A second press right after a close was meant for what the first one closed. */
const GRACE_MS = 400;

let lastClose = 0;

/** The back button has closed something. */
export function noteBackClose() {
  lastClose = Date.now();
}

export const hasJustClosedByBack = () => Date.now() - lastClose < GRACE_MS;
