import { freePort, startBackend } from '../scripts/backend.mjs';
import { buildBrowserApp } from '../scripts/browserApp.mjs';

/** Serves the app, until all journeys have ended. */
export default async function () {
  const appFolder = await buildBrowserApp();
  const backend = await startBackend({ port: await freePort(), appFolder });
  process.env.BACKEND_URL = backend.url;
  return backend.stop;
}
