import { defineConfig } from '@playwright/test';
import { findChromium } from '../scripts/chromium.mjs';
import { TIME_ZONE } from './user.ts';

// The backend inherits it.
process.env.TZ = TIME_ZONE;

export default defineConfig({
  testDir: 'journeys',
  testMatch: '*.journey.ts',
  globalSetup: './startBackend.ts',
  outputDir: 'failures',
  fullyParallel: true,
  workers: '75%',
  // Each step gives up by itself, so this only has to be enough for all of them on a busy machine.
  timeout: 240_000,
  // A busy machine can time a good journey out.
  retries: 1,
  retryStrategy: 'isolated',
  reporter: [['list'], ['./Summary.ts']],
  preserveOutput: 'failures-only',
  use: {
    screenshot: 'only-on-failure',
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findChromium(),
      args: [
        // The journeys need nobody but the backend, and a look-up that hangs would cost them their time.
        '--host-resolver-rules=MAP * ~NOTFOUND , EXCLUDE localhost',
        // A microphone that beeps and may be used.
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
      ],
    },
  },
});
