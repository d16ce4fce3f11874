import { setTimeout as sleep } from 'node:timers/promises';
import type { DemoService } from '../../demo/DemoService';
import type { SteeredRequests } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { Finger, type Place } from '../live/Finger';
import { playAlone } from '../live/playAlone';
import { viewOf } from '../live/testRooms';
import { readProbe } from '../start/Installation';
import { storeSite } from '../storeSite';
import type { Tab } from '../Tab';

/** Milliseconds up to now, which the live page searches. */
export const SEARCHED = 4 * 3_600_000;

/** The requests for recorded pictures: those of the players, and those while the timeline is dragged. */
export const PICTURES: readonly SteeredRequests[] = [
  urls.searchVideo,
  { path: urls.metadata, action: 'frame' },
];

/** Milliseconds after which all panels play, and nothing is drawn anew for that. */
const SETTLING_TIME = 3000;

/** Else the application wouldn't look for two fingers. */
const TOUCH_SCREEN = "Object.defineProperty(Navigator.prototype, 'maxTouchPoints', { value: 5 });";

const STRIP = 'canvas[role="slider"]';

/** A search that plays in a browser of its own. */
export class SearchTab {
  private constructor(
    readonly tab: Tab,
    private readonly finger: Finger,
    /** The middle of the timeline. */
    private readonly strip: Place,
  ) {}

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
      const finger = new Finger(tab);
      await finger.tapButton('Search');
      const strip = await finger.find('Timeline', STRIP);
      const before = await tab.evaluate<number>('countFrames()');
      await waitFor('playback', async () => (await tab.evaluate<number>('countFrames()')) > before + panels);
      await sleep(SETTLING_TIME);
      return measure(new SearchTab(tab, finger, strip));
    });
  }

  /** Drags the timeline to the right, or by a negative distance to the left. The speed is in pixels a second. */
  drag(distance: number, speed: number): Promise<void> {
    return this.finger.swipe(distance, this.strip, speed);
  }

  /** Zooms by one step, with two fingers on the timeline. */
  zoom(way: 'in' | 'out'): Promise<void> {
    return this.finger.spread(way === 'in' ? 2 : 0.5, this.strip);
  }

  /** The time at which the last drag has ended, in milliseconds since 1970. */
  readTime(): Promise<number> {
    return this.tab.evaluate(`Number(document.querySelector('${STRIP}').ariaValueNow)`);
  }
}
