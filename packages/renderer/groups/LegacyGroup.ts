import { pauseAfter } from '../timing/pauses';
import { sleep } from '../timing/sleep';
import { RECORDED } from '../tuning';
import type { RecorderSearch } from './RecorderSearch';
import { SearchGroup } from './SearchGroup';

/** Recorded video of an older web service: the recorder's search moves by itself, and the time here follows it. */
export class LegacyGroup extends SearchGroup {
  readonly kind = 'legacy';
  #current: { search: RecorderSearch; steering: AbortController } | undefined;
  /** Counts the readings of the time, so that a slow answer doesn't undo a newer one. */
  #readings = 0;

  /** Plays a search at a speed, in place of whatever was played before. */
  play(search: RecorderSearch, speed: number): void {
    const isNew = search !== this.#current?.search;
    this.#halt();
    this.wantedSpeed = speed;
    if (isNew) this.clock.set({ time: this.range.start });
    const steering = new AbortController();
    this.#current = { search, steering };
    this.#steer(search, steering.signal).catch((error) => {
      if (!steering.signal.aborted) throw error;
    });
  }

  async step(direction: 1 | -1): Promise<void> {
    const search = this.#current?.search;
    const hasMoved = await search?.step(direction);
    // The speed may have changed meanwhile: whoever steps has often just paused.
    const current = this.#current;
    if (hasMoved && current && current.search === search)
      await this.#catchUp(current.search, current.steering.signal);
  }

  /** Stops the search; ending it is for whoever opened it. */
  stop(): void {
    this.#halt();
    void this.#current?.search.setSpeed(0);
    this.#current = undefined;
  }

  #halt(): void {
    this.#current?.steering.abort();
    this.clock.set({ speed: 0 });
    this.losePosition();
  }

  async #steer(search: RecorderSearch, signal: AbortSignal): Promise<void> {
    const speed = this.wantedSpeed;
    // A search plays as soon as it is opened, so even speed 0 has to be said, and said until it is heard.
    for (let pauses = 0; !(await search.setSpeed(speed, signal)); pauses++) {
      signal.throwIfAborted();
      if (pauses === 0) this.jump(); // the players meet the same fault, and can show it
      await sleep(pauseAfter(pauses), signal);
    }
    signal.throwIfAborted();
    await this.#readTime(search, signal); // what keeps step with the clock must not begin at the wrong place
    signal.throwIfAborted();
    this.clock.set({ speed });
    this.#arrive();

    while (speed > 0) {
      await sleep(RECORDED.legacyTimeInterval, signal);
      await this.#readTime(search, signal);
    }
  }

  /** Learns where the search has gone, and sends the players there. */
  async #catchUp(search: RecorderSearch, signal: AbortSignal): Promise<void> {
    await this.#readTime(search, signal);
    if (!signal.aborted) this.#arrive();
  }

  #arrive(): void {
    this.jump();
    this.reportTime();
  }

  async #readTime(search: RecorderSearch, signal: AbortSignal): Promise<void> {
    const reading = ++this.#readings;
    const askedAt = performance.now();
    const read = await search.readTime(signal);
    if (!read || signal.aborted || reading !== this.#readings) return;
    // Whole seconds, or an answer that was long on its way, would throw back a time that is right.
    const latest = read.time + read.precision - 1 + (this.wantedSpeed > 0 ? performance.now() - askedAt : 0);
    const time = Math.min(Math.max(this.clock.exactTime, read.time), latest);
    const wasAtEnd = this.clock.isAtEnd;
    this.clock.set({ time });
    if (this.clock.isAtEnd === wasAtEnd) return;
    this.tellMembers();
    this.reportTime();
  }
}
