import type { CDPSession, Page } from 'playwright';

/** Tells how long a page's main thread works: processor time, which says the same while the machine does much else. */
export class BusyClock {
  private constructor(
    private readonly page: Page,
    private readonly devTools: CDPSession,
  ) {}

  static async start(page: Page): Promise<BusyClock> {
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
    return new BusyClock(page, devTools);
  }

  /** Milliseconds for an expression, and for all that the page has to lay out and draw because of it. */
  async time(expression: string): Promise<number> {
    const before = await this.#read();
    await this.page.evaluate(`new Promise((resolve) => {
      requestAnimationFrame(() => {
        ${expression};
        setTimeout(resolve);
      });
    })`);
    return (await this.#read()) - before;
  }

  async #read(): Promise<number> {
    const { metrics } = await this.devTools.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  }
}
