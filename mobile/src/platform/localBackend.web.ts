import type * as phone from './localBackend';

/** The development backend serves the browser build itself, whatever port it runs on. */
export const localBackend: typeof phone.localBackend = () => `${location.origin}/api`;
