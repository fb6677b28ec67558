import { exportApp } from './exportApp.mjs';

/** Returns the folder to serve. */
export const buildBrowserApp = () => exportApp('web', ['--source-maps']);
