import { EventMonitorLinkSourceTypes } from '../../www/scripts/api-v2/head/eventTypes';
import { shownAt } from '../conditions';
import type { Site } from '../Site';
import type { Camera } from '../site/records';
import { begin, sourcesOf } from './beginnings';
import { MEMORY } from './Occurrences';
import { noteSightings } from './sightings';

/** Milliseconds after which whoever is to be notified hears of something, at the latest. */
const INTERVAL = 500;

const type = EventMonitorLinkSourceTypes.VideoMotion;

/** Whether a camera reports the motion in its scene, and not what a test has it report. A small stream tells nothing new. */
const reportsScene = ({ parent, disabled, hasNoVideo, hasMotion, signal }: Camera): boolean =>
  !parent && !disabled && !hasNoVideo && hasMotion === undefined && signal?.lostAt === undefined;

/**
 * Notices what happens by itself: motion in the pictures, and what analytic rules find there. All of it follows from
 * the time, so it is looked up when somebody wants to know, and costs nothing otherwise.
 */
export class NaturalEvents {
  #isOn = true;
  /** Until when all has been noticed, in milliseconds since 1970. */
  #reached = Date.now();
  #following: NodeJS.Timeout | undefined;

  constructor(private readonly site: Pick<Site, 'recorders' | 'occurrences' | 'pushClients'>) {}

  /** While they are off, nothing happens by itself, and nothing of it is made up for later. */
  switch(isOn: boolean): void {
    this.#isOn = isOn;
    this.#reached = Date.now();
  }

  /** Notes what has happened since the last time. */
  async catchUp(): Promise<void> {
    const { motionBetween } = await import('../pictures/motion'); // too much to load for tests that never look
    const { sightingsBetween } = await import('../pictures/figures');
    const now = Date.now();
    if (!this.#isOn || this.#reached >= now) return;
    const reached = Math.max(this.#reached, now - MEMORY);
    this.#reached = now;
    const places = new Set(sourcesOf(this.site, type).map(({ recorder }) => recorder));
    for (const { id: recorder, cameras } of this.site.recorders.filter(({ id }) => places.has(id))) {
      for (const camera of cameras.filter(reportsScene)) {
        const delay = now - shownAt(camera, now);
        const motion = motionBetween(camera.scene, reached - delay, now + 1 - delay);
        const beginnings = motion.map(({ start }) => start + delay).filter((time) => time > reached);
        for (const time of beginnings) begin(this.site, { recorder, type, id: camera.id, time });
      }
    }
    noteSightings(this.site, (look, kind) => sightingsBetween(look, kind, reached, now));
  }

  /** Goes on noticing for as long as some device is to be notified of anything. */
  follow(): void {
    this.#following ??= setInterval(() => {
      const clients = this.site.pushClients.list();
      if (clients.some(({ links, rules }) => links.length + rules.length > 0)) void this.catchUp();
      else this.stop();
    }, INTERVAL).unref();
  }

  stop(): void {
    clearInterval(this.#following);
    this.#following = undefined;
  }
}
