import { Session } from 'node:inspector/promises';

type Range = { startOffset: number; endOffset: number; count: number };

/** Source that ran, innermost block by innermost block: a loop's body counts as often as it ran. */
function lengthOf(ranges: readonly Range[]) {
  let sum = 0;
  const open: Range[] = [];
  for (const range of ranges) {
    while ((open.at(-1)?.endOffset ?? Infinity) <= range.startOffset) open.pop();
    const { startOffset, endOffset, count } = range;
    sum += (endOffset - startOffset) * (count - (open.at(-1)?.count ?? 0));
    open.push(range);
  }
  return sum;
}

/**
 * Counts how much of a script's source runs. Unlike a time, this is nearly the same on any machine,
 * however busy, and it tells what an interpreter such as the phone's has to do.
 */
export class Meter {
  private constructor(
    private readonly session: Session,
    private readonly script: string,
  ) {}

  /** To be called before the script is compiled. */
  static async begin(script: string) {
    const session = new Session();
    session.connect();
    await session.post('Profiler.enable');
    await session.post('Profiler.startPreciseCoverage', { callCount: true, detailed: true });
    return new Meter(session, script);
  }

  /** Millions of characters since the last call. */
  async read() {
    const { result } = await this.session.post('Profiler.takePreciseCoverage');
    const functions = result
      .filter(({ url }) => url === this.script)
      .flatMap((one) => one.functions);
    return functions.reduce((sum, { ranges }) => sum + lengthOf(ranges), 0) / 1e6;
  }
}
