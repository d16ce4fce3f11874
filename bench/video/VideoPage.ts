import { execFileSync } from 'node:child_process';
import { type Browser, chromium, type Page } from 'playwright';
import { findChromium } from '../../scripts/chromium.mjs';

/** Where the pages are, and the web service whose cameras they play. */
export type Stage = { pages: string; service: string };

/** The renderer's page, or the bare loop. */
export type Contestant = 'players' | 'bare';

export type Frames = { frames: number; medianDelay: number };

/** A page that plays video in a browser of its own, so that all that the browser costs is its doing. */
export class VideoPage {
  private constructor(
    readonly browser: Browser,
    readonly page: Page,
  ) {}

  /** Opens one, gives it to `measure` once it has shown a frame, and closes it. */
  static async use<Result>(
    { pages, service }: Stage,
    contestant: Contestant,
    fields: Record<string, string>,
    measure: (page: VideoPage) => Promise<Result>,
  ): Promise<Result> {
    const browser = await chromium.launch({ executablePath: findChromium() });
    try {
      const page = new VideoPage(browser, await browser.newPage({ viewport: { width: 1440, height: 900 } }));
      await page.page.goto(`${pages}video/${contestant}.html?${new URLSearchParams({ service, ...fields })}`);
      await page.timeFirstFrame();
      return await measure(page);
    } finally {
      await browser.close();
    }
  }

  /** Milliseconds from the mounting of the players. */
  timeFirstFrame(): Promise<number> {
    return this.page.evaluate('timeFirstFrame()');
  }

  /** Milliseconds until the frame of that time is drawn. */
  timeSeek(time: number): Promise<number> {
    return this.page.evaluate(`timeSeek(${time})`);
  }

  /** What is shown in the next so many seconds, and the processor seconds that all of the browser takes for it. */
  async watch(seconds: number): Promise<Frames & { processorTime: number }> {
    const readProcessorTime = async () =>
      (await this.#listProcesses()).reduce((sum, { cpuTime }) => sum + cpuTime, 0);
    await this.page.evaluate('takeFrames()');
    const before = await readProcessorTime();
    await this.page.waitForTimeout(seconds * 1000);
    const frames = await this.page.evaluate<Frames>('takeFrames()');
    return { ...frames, processorTime: (await readProcessorTime()) - before };
  }

  /** The megabytes that all of the browser holds, once its garbage is collected. */
  async readMemory(): Promise<number> {
    await this.page.requestGC();
    const ids = (await this.#listProcesses()).map(({ id }) => id);
    const sizes = execFileSync('ps', ['-o', 'rss=', '-p', ids.join()], { encoding: 'utf8' });
    return sizes.split('\n').reduce((sum, kilobytes) => sum + Number(kilobytes), 0) / 1024;
  }

  async #listProcesses(): Promise<{ id: number; cpuTime: number }[]> {
    const devTools = await this.browser.newBrowserCDPSession();
    const { processInfo } = await devTools.send('SystemInfo.getProcessInfo');
    await devTools.detach();
    return processInfo;
  }
}
