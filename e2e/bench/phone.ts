import { join } from 'node:path';
import type { Browser, BrowserContext, CDPSession, Locator, Page } from 'playwright-core';
import { ROOT } from '../../scripts/root.mjs';
import { type Explained, Explainer } from './explain.ts';

/** What has to be seen: a part of a text, in any visible element or only in those of a selector. */
export type Wanted = { text: string; within?: string };
type Span = { from: number; to: number };

declare global {
  interface Window {
    /** See probe.js. */
    bench: {
      watchStart: (wanted: Wanted) => void;
      watchTap: (wanted: Wanted | 'settled') => void;
      watchKey: () => void;
      measured: () => Promise<Span>;
      quiet: (ms: number) => Promise<void>;
      countFrames: () => () => { perSecond: number; empty: number };
    };
  }
}

const SLOWED_DOWN = 4;
const PATIENCE_MS = 30_000;
const POINTS_A_SECOND = 2_000;

export type PhoneOptions = {
  browser: Browser;
  url: string;
  /** What the device remembers from earlier days. */
  storage?: Record<string, string>;
  isSlow?: boolean;
  /** The figure whose time is to be explained. */
  explained?: Explained | null;
};

/** A phone that has never loaded the app; it measures in the page what its user waits for. */
export class Phone {
  private constructor(
    private readonly options: PhoneOptions,
    private readonly context: BrowserContext,
    readonly page: Page,
    private readonly debugging: CDPSession,
  ) {}

  static async take(options: PhoneOptions) {
    const { browser, url, storage = {}, isSlow = true } = options;
    const localStorage = Object.entries(storage).map(([name, value]) => ({ name, value }));
    const context = await browser.newContext({
      viewport: { width: 412, height: 915 },
      hasTouch: true,
      isMobile: true,
      locale: 'ru-RU',
      storageState: { cookies: [], origins: [{ origin: url, localStorage }] },
    });
    context.setDefaultTimeout(PATIENCE_MS);
    await context.addInitScript({ path: join(import.meta.dirname, 'probe.js') });
    const page = await context.newPage();
    const debugging = await context.newCDPSession(page);
    await debugging.send('Emulation.setCPUThrottlingRate', { rate: isSlow ? SLOWED_DOWN : 1 });
    return new Phone(options, context, page, debugging);
  }

  close = () => this.context.close();

  /** Opens the app; milliseconds until it shows what is wanted. */
  async start(wanted: Wanted, name = 'start') {
    await this.context.addInitScript((text) => window.bench.watchStart(text), wanted);
    return this.timed(name, () => this.page.goto(this.options.url, { waitUntil: 'commit' }));
  }

  /** Milliseconds from the touch until the page shows what is wanted, or has stopped changing. */
  async tap(name: string, target: Locator, wanted: Wanted | 'settled') {
    await this.quiet();
    const place = await this.placeOf(target);
    await this.page.evaluate((text) => window.bench.watchTap(text), wanted);
    return this.timed(name, () => this.page.touchscreen.tap(place.x, place.y));
  }

  /** The back button, which counts only once a modal has settled. */
  async back() {
    await this.quiet();
    await this.page.keyboard.press('Escape');
  }

  /** Types a text, a key at a time; milliseconds that the slowest letter but one took. */
  async type(name: string, field: Locator, text: string) {
    await this.quiet();
    await field.tap();
    const times: number[] = [];
    for (const letter of text) {
      await this.quiet(100);
      await this.page.evaluate(() => window.bench.watchKey());
      times.push(await this.timed(name, () => this.page.keyboard.press(letter)));
    }
    return times.sort((a, b) => b - a)[1] ?? 0;
  }

  /** Scrolls the middle of the screen by so many points. */
  async scroll(name: string, points: number) {
    await this.quiet();
    const explainer = await this.explainer(name);
    const counted = await this.page.evaluateHandle(() => window.bench.countFrames());
    await this.debugging.send('Input.synthesizeScrollGesture', {
      x: 206,
      y: 457,
      yDistance: -points,
      speed: POINTS_A_SECOND,
      gestureSourceType: 'mouse',
      preventFling: true,
    });
    const frames = await this.page.evaluate((stop) => stop(), counted);
    await explainer?.finish();
    return frames;
  }

  /** Elements of the focused screen and the shell, each of which is a native view on a phone. */
  views = () =>
    this.page.evaluate(
      () => [...document.querySelectorAll('#root *')].filter((one) => one.checkVisibility()).length,
    );

  /** Megabytes that the page's objects take once the garbage is gone. */
  async memory() {
    await this.quiet();
    // Some of it is let go only by what the first collection has ended.
    for (let n = 0; n < 3; n++) await this.debugging.send('HeapProfiler.collectGarbage');
    const { usedSize } = await this.debugging.send('Runtime.getHeapUsage');
    return usedSize / 1e6;
  }

  /** Kilobytes of JavaScript that have been downloaded so far. */
  async scriptSize() {
    const sizes = await this.page.evaluate(() =>
      performance
        .getEntriesByType('resource')
        .map((entry) => entry as PerformanceResourceTiming)
        .flatMap(({ name, encodedBodySize }) => (/\.js$/.test(name) ? [encodedBodySize] : [])),
    );
    return sizes.reduce((sum, size) => sum + size, 0) / 1000;
  }

  quiet = (ms = 400) => this.page.evaluate((time) => window.bench.quiet(time), ms);

  private async placeOf(target: Locator) {
    // Scrolls until nothing covers it.
    await target.tap({ trial: true });
    await this.quiet(100);
    const box = await target.boundingBox();
    if (!box) throw new Error(`Not on the screen: ${target}`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }

  private async timed(name: string, act: () => Promise<unknown>) {
    const explainer = await this.explainer(name);
    await act();
    const { from, to } = await this.measured(name);
    await explainer?.finish({ from, to });
    return to - from;
  }

  private async measured(name: string) {
    let alarm: NodeJS.Timeout | undefined;
    const timeUp = new Promise<never>((_, reject) => {
      alarm = setTimeout(async () => {
        const path = join(ROOT, '.cache', 'bench.png');
        await this.page.screenshot({ path });
        reject(new Error(`Never seen after "${name}": see ${path}`));
      }, PATIENCE_MS);
    });
    const span = this.page.evaluate(() => window.bench.measured());
    return Promise.race([span, timeUp]).finally(() => clearTimeout(alarm));
  }

  private async explainer(name: string) {
    const { explained } = this.options;
    return explained?.name === name ? Explainer.begin(this.page, this.debugging, explained) : null;
  }
}
