import type { FullConfig, Reporter, Suite, TestCase } from '@playwright/test/reporter';

/** The lines that `npm test` reads. */
export default class Summary implements Reporter {
  private journeys: TestCase[] = [];

  onBegin(_config: FullConfig, suite: Suite) {
    this.journeys = suite.allTests();
  }

  onEnd() {
    const ended = (outcome: string) => this.journeys.filter((one) => one.outcome() === outcome);
    const late = ended('flaky');
    for (const { parent, title } of late) {
      console.log(`Only at the second attempt: ${parent.title}: ${title}`);
    }
    const passed = ended('expected').length + late.length;
    console.log(`${passed} passed, ${ended('unexpected').length} failed`);
  }
}
