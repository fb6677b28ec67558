import { buildBrowserApp } from './browserApp.mjs';

await buildBrowserApp();
