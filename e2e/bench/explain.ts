/*
 * Records one measured stretch in the browser and prints where its time went. A CPU profile and a
 * timeline trace run side by side from `begin` to `finish` over one debugging session, while trace
 * events pile up in the explainer. `finish` ends both recordings, sums the profile by function and
 * package and the trace by browser step, and, if given a span, lists the requests begun within it.
 * Source maps from the app's folder give functions their original names and places.
 */
import { existsSync, readFileSync } from 'node:fs';
import { SourceMap, type SourceMapping } from 'node:module';
import { join } from 'node:path';
import type { CDPSession, Page } from 'playwright-core';

export type Explained = {
  /** The figure in question. */
  name: string;
  /** Where the app was built, with its source maps. */
  appFolder: string;
};

type Span = { from: number; to: number };
type TraceEvent = { name: string; tid: number; dur?: number };
type Call = { url: string; functionName: string; lineNumber: number; columnNumber: number };
type Profile = {
  nodes: { id: number; callFrame: Call; children?: number[] }[];
  samples?: number[];
  timeDeltas?: number[];
};

const LINES = 25;
const SHORTEST_MS = 1;

/** Tells what the browser did while something was measured: functions by their time, and requests. */
export class Explainer {
  private readonly trace: TraceEvent[] = [];
  /**
   * By path of the script; null means that its map was looked for and isn't there.
   */
  private readonly maps = new Map<string, SourceMap | null>();

  private constructor(
    private readonly page: Page,
    private readonly debugging: CDPSession,
    private readonly appFolder: string,
  ) {}

  static async begin(page: Page, debugging: CDPSession, { appFolder }: Explained) {
    const explainer = new Explainer(page, debugging, appFolder);
    await debugging.send('Profiler.enable');
    await debugging.send('Profiler.start');
    // Listens before tracing starts, so that no piece of the trace is missed.
    debugging.on('Tracing.dataCollected', ({ value }) => {
      explainer.trace.push(...(value as unknown[] as TraceEvent[]));
    });
    await debugging.send('Tracing.start', {
      traceConfig: { includedCategories: ['devtools.timeline'] },
    });
    return explainer;
  }

  async finish(span?: Span) {
    const { profile } = await this.debugging.send('Profiler.stop');
    // Has to listen before the end is asked for: `once` would miss an event that came earlier, and
    // the wait would never end.
    const traced = new Promise((resolve) =>
      this.debugging.once('Tracing.tracingComplete', resolve),
    );
    await this.debugging.send('Tracing.end');
    await traced;
    this.printFunctions(profile);
    this.printBrowserWork();
    if (span) await this.printRequests(span);
  }

  private printFunctions({ nodes, samples = [], timeDeltas = [] }: Profile) {
    const own = new Map<number, number>();
    for (const [index, id] of samples.entries()) {
      // A sample lasts until the next one, so its time is the delta at the next index, in
      // microseconds. With samples 1, 2, 1 and deltas 100, 2000, 3000, node 1 gets 2 ms and node 2
      // gets 3 ms; the last sample has no successor and adds nothing.
      own.set(id, (own.get(id) ?? 0) + (timeDeltas[index + 1] ?? 0) / 1000);
    }
    const bySelf: Sums = new Map();
    const byPackage: Sums = new Map();
    const withCalls: Sums = new Map();
    const nodeById = new Map(nodes.map((node) => [node.id, node]));
    /** Adds up a call and all that it calls; what calls itself counts once. */
    const addUp = (id: number, callers: ReadonlySet<string>): number => {
      const node = nodeById.get(id);
      if (!node) return 0;
      const { name, source } = this.origin(node.callFrame);
      const title = `${name}  ${source}`;
      const self = own.get(id) ?? 0;
      add(bySelf, title, self);
      add(byPackage, packageOf(source), self);
      const inside = new Set(callers).add(title);
      const total = (node.children ?? []).reduce((sum, child) => sum + addUp(child, inside), self);
      // When A calls B and B calls A again, the inner A is left out, since the outer total
      // contains it already: with 5, 3 and 2 ms of their own, A gets 10 and B gets 5.
      if (/\/src\//.test(source) && !callers.has(title)) add(withCalls, title, total);
      return total;
    };
    const [root] = nodes;
    if (root) addUp(root.id, new Set());
    print('By package, ms', byPackage);
    print('Functions by their own time, ms', bySelf);
    print('Functions of the app with all that they call, ms', withCalls);
  }

  /** Styles, layout, painting and the like; what happens inside another step counts there too. */
  private printBrowserWork() {
    const threads: Sums = new Map();
    for (const { name, tid, dur = 0 } of this.trace) {
      // The thread that spent longest on styles is taken for the page's main one.
      if (name === 'UpdateLayoutTree') add(threads, String(tid), dur);
    }
    const [mainThread] = [...threads].sort(([, a], [, b]) => b - a)[0] ?? [];
    const steps: Sums = new Map();
    for (const { name, tid, dur = 0 } of this.trace) {
      if (String(tid) === mainThread) add(steps, name, dur / 1000);
    }
    print('Steps of the browser with all that they contain, ms', steps);
  }

  private origin({ url, functionName, lineNumber, columnNumber }: Call) {
    const file = url.startsWith('http') ? new URL(url).pathname : '';
    if (!file) return { name: functionName || '(unnamed)', source: '' };
    const known = this.maps.get(file);
    const map = known === undefined ? this.readMap(file) : known;
    this.maps.set(file, map);
    const found = map?.findEntry(lineNumber, columnNumber);
    const source: (SourceMapping & { name?: string }) | null =
      found && 'originalSource' in found && found.originalSource ? found : null;
    // Lines in the profile and the map count from zero, so 41 is printed as 42. Without a map
    // entry the script's own path stands in.
    return {
      name: source?.name || functionName || '(unnamed)',
      source: source ? `${source.originalSource}:${source.originalLine + 1}` : file,
    };
  }

  private readMap(file: string) {
    const path = join(this.appFolder, `${file}.map`);
    return existsSync(path) ? new SourceMap(JSON.parse(readFileSync(path, 'utf8'))) : null;
  }

  private async printRequests({ from, to }: Span) {
    const requests = await this.page.evaluate(() =>
      performance.getEntriesByType('resource').map((entry) => {
        const { name, startTime, responseEnd, encodedBodySize } =
          entry as PerformanceResourceTiming;
        return { name, startTime, responseEnd, encodedBodySize };
      }),
    );
    console.log(
      `\nRequests: begun after ms, ended after ms, kB (all was there after ${ms(to - from)})`,
    );
    for (const { name, startTime, responseEnd, encodedBodySize } of requests) {
      // Both times are of the page's clock. With a span of 1000 to 1500, a request from 1100 to
      // 1700 stays and prints as 100 and 700.
      if (startTime < from || startTime > to) continue;
      const { pathname, search } = new URL(name);
      const cells = [startTime - from, responseEnd - from, encodedBodySize / 1000].map(ms);
      console.log(`${cells.join('')}  ${pathname}${search}`);
    }
  }
}

type Sums = Map<string, number>;
const add = (sums: Sums, key: string, value: number) => sums.set(key, (sums.get(key) ?? 0) + value);
const ms = (value: number) => value.toFixed(0).padStart(7);

function print(title: string, sums: Sums) {
  console.log(`\n${title}`);
  const largest = [...sums].sort(([, a], [, b]) => b - a).slice(0, LINES);
  for (const [name, value] of largest)
    if (value >= SHORTEST_MS) console.log(`${ms(value)}  ${name}`);
}

const packageOf = (source: string) =>
  /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(source)?.[1] ??
  /\/(src\/[^/]+(?:\/[^/:]+)?)/.exec(source)?.[1] ??
  (source || '(browser)');
