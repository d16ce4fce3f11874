import { setTimeout as sleep } from 'node:timers/promises';
import { range } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { waitForRest } from '../../test/node/engines/insidePage.js';
import { waitFor } from '../../test/node/engines/waitFor';
import { Finger, type Place } from '../live/Finger';
import { playAlone } from '../live/playAlone';
import { viewOf } from '../live/testRooms';
import { readProbe } from '../start/Installation';
import { storeSite } from '../storeSite';
import type { Tab } from '../Tab';

/** Milliseconds up to now, which the live page searches. */
export const SEARCHED = 4 * 3_600_000;

/** Milliseconds after which all panels play, and nothing is drawn anew for that. */
const SETTLING_TIME = 3000;

/** Else the application wouldn't look for two fingers. */
const TOUCH_SCREEN = "Object.defineProperty(Navigator.prototype, 'maxTouchPoints', { value: 5 });";

const STRIP = `document.querySelector('canvas[role="slider"]')`;

/** A search that plays in a browser of its own. */
export class SearchTab {
  readonly finger: Finger;

  private constructor(
    readonly tab: Tab,
    /** The middle of the timeline. */
    readonly strip: Place,
  ) {
    this.finger = new Finger(tab);
  }

  /** Searches cameras of the test room, as many as a square layout has, and gives that to `measure` once it plays. */
  static async use<Result>(
    application: string,
    demo: DemoService,
    panels: number,
    measure: (search: SearchTab) => Promise<Result>,
  ): Promise<Result> {
    const probes = await Promise.all(['lists/drawn', 'search/moments'].map(readProbe));
    const script = [TOUCH_SCREEN, storeSite(demo.url, viewOf(panels)), ...probes].join('\n');
    return playAlone(application, script, async (tab) => {
      await new Finger(tab).tapButton('Search');
      await waitFor('the timeline', () => tab.evaluate(`${STRIP} !== null`));
      await tab.evaluate(`(${waitForRest})()`); // it slides in
      const { x, y, width, height } = await tab.evaluate<Place & { width: number; height: number }>(
        `${STRIP}.getBoundingClientRect().toJSON()`,
      );
      const before = await tab.evaluate<number>('countFrames()');
      await waitFor('playback', async () => (await tab.evaluate<number>('countFrames()')) > before + panels);
      await sleep(SETTLING_TIME);
      return measure(new SearchTab(tab, { x: x + width / 2, y: y + height / 2 }));
    });
  }

  /** Drags the timeline to the right, or by a negative distance to the left. The speed is in pixels a second. */
  drag(distance: number, speed: number): Promise<void> {
    return this.finger.swipe(distance, this.strip, speed);
  }

  /** Moves two fingers apart on the timeline, or towards each other: one step of the zoom. */
  async zoom(way: 'in' | 'out'): Promise<void> {
    const { x, y } = this.strip;
    const touch = (type: string, distance: number) =>
      this.tab.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [-1, 1].map((side, id) => ({ x: x + (side * distance) / 2, y, id })),
      });
    const distances = way === 'in' ? range(200, 401, 20) : range(400, 199, -20);
    await touch('touchStart', distances[0] ?? 0);
    for (const distance of distances) await touch('touchMove', distance);
    await this.tab.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }

  /** The time at which the last drag has ended, in milliseconds since 1970. */
  readTime(): Promise<number> {
    return this.tab.evaluate(`Number(${STRIP}.ariaValueNow)`);
  }
}
