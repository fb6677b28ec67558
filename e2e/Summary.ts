import type { FullConfig, Reporter, Suite, TestCase } from '@playwright/test/reporter';

/** The lines that `npm test` reads. */
export default class Summary implements Reporter {
  private journeys: TestCase[] = [];

  onBegin(_config: FullConfig, suite: Suite) {
    this.journeys = suite.allTests();
  }

  onEnd() {
    const failed = this.journeys.filter((journey) => !journey.ok()).length;
    for (const journey of this.journeys.filter((one) => one.outcome() === 'flaky')) {
      console.log(`Only at the second attempt: ${journey.parent.title}: ${journey.title}`);
    }
    console.log(`${this.journeys.length - failed} passed, ${failed} failed`);
  }
}
