import { execFileSync } from 'node:child_process';
import { setTimeout as sleep } from 'node:timers/promises';
import { sumBy } from 'es-toolkit';
import { waitFor } from '../../test/node/engines/waitFor';
import { begin } from '../begin';
import { Chromium, DESKTOP } from '../Chromium';
import { Tab } from '../Tab';

/** Where the pages are, and the web service whose cameras they play. */
export type Stage = { pages: string; service: string };

/** The renderer's page, or the bare loop. */
export type Contestant = 'players' | 'bare';

type Frames = { frames: number; medianDelay: number };

/** Milliseconds that a new browser is busy with itself. */
const SETTLING_TIME = 1000;

/** A page that plays video in a browser of its own, so that all that the browser costs is its doing. */
export class VideoPage {
  private constructor(readonly tab: Tab) {}

  /** Opens one, gives it to `measure` once it has shown a frame, and closes it. */
  static async use<Result>(
    { pages, service }: Stage,
    contestant: Contestant,
    fields: Record<string, string>,
    measure: (page: VideoPage) => Promise<Result>,
  ): Promise<Result> {
    const browser = await Chromium.start();
    try {
      const tab = await Tab.open(browser, DESKTOP);
      await sleep(SETTLING_TIME);
      const url = `${pages}video/${contestant}.html?${new URLSearchParams({ service, ...fields })}`;
      await tab.goto(url);
      const page = new VideoPage(tab);
      await waitFor('the players', () => page.evaluate("'timeFirstFrame' in window"));
      await page.timeFirstFrame();
      begin();
      return await measure(page);
    } finally {
      await browser.close();
    }
  }

  evaluate<Result>(expression: string): Promise<Result> {
    return this.tab.evaluate(expression);
  }

  /** Milliseconds from the mounting of the players. */
  timeFirstFrame(): Promise<number> {
    return this.evaluate('timeFirstFrame()');
  }

  /** Milliseconds until the frame of that time is drawn. */
  timeSeek(time: number): Promise<number> {
    return this.evaluate(`timeSeek(${time})`);
  }

  /** What is shown in the next so many seconds, and the processor seconds that all of the browser takes for it. */
  async watch(seconds: number): Promise<Frames & { processorTime: number }> {
    await this.evaluate('takeFrames()');
    const before = await this.tab.browser.readProcessorTime();
    await sleep(seconds * 1000);
    const frames = await this.evaluate<Frames>('takeFrames()');
    return { ...frames, processorTime: (await this.tab.browser.readProcessorTime()) - before };
  }

  /** The megabytes that all of the browser holds, once its garbage is collected. */
  async readMemory(): Promise<number> {
    await this.tab.send('HeapProfiler.collectGarbage');
    const ids = (await this.tab.browser.listProcesses()).map(({ id }) => id);
    const kilobytes = execFileSync('ps', ['-o', 'rss=', '-p', ids.join()], { encoding: 'utf8' });
    return sumBy(kilobytes.split('\n'), Number) / 1024;
  }
}
