import { countWhile, type Spanning } from '@brinmoor/recordings';

type Entry<Event> = { event: Event; start: number; end: number; place: number };

/**
 * Finds events by their times without walking through all of them. They may come in any order, and overlap: one that
 * lasts all day makes nothing slower.
 */
export class EventIndex<Event extends Spanning> {
  /** By start; of equal ones, in the order given. */
  readonly #byStart: readonly Entry<Event>[];
  /** By end; of equal ones, the first given comes last. */
  #byEnd: readonly Entry<Event>[] | undefined;
  /**
   * A tree over `#byStart`. Its root is number 1; below each number lie its double and the one after that. Each holds the
   * latest end of all events below it.
   */
  readonly #latestEnds: Float64Array;
  /** The number of the first leaf. There is a leaf for each event, and at least one more, which is empty. */
  readonly #firstLeaf: number;

  constructor(events: readonly Event[]) {
    this.#byStart = events
      .map((event, place) => ({ event, start: event.start.getTime(), end: event.end.getTime(), place }))
      .sort((one, other) => one.start - other.start);
    this.#firstLeaf = 2 ** Math.ceil(Math.log2(events.length + 1));
    this.#latestEnds = new Float64Array(2 * this.#firstLeaf).fill(Number.NEGATIVE_INFINITY);
    for (const [index, { end }] of this.#byStart.entries()) this.#latestEnds[this.#firstLeaf + index] = end;
    for (let node = this.#firstLeaf - 1; node > 0; node--) {
      this.#latestEnds[node] = Math.max(this.#latestEndBelow(2 * node), this.#latestEndBelow(2 * node + 1));
    }
  }

  /** Whether some event covers a time, its ends included. */
  covers(time: number): boolean {
    return !this.#find(time, time).next().done;
  }

  /** Those that cover a time, in the order given. */
  at(time: number): Event[] {
    return this.touching(time, time);
  }

  /** The same for a span. */
  touching(start: number, end: number): Event[] {
    const found = [...this.#find(start, end)];
    return found.sort((one, other) => one.place - other.place).map(({ event }) => event);
  }

  /** The one that begins next after a time. */
  firstAfter(time: number): Event | undefined {
    return this.#byStart[countWhile(this.#byStart, ({ start }) => start <= time)]?.event;
  }

  /** The one that ended last before a time. */
  lastBefore(time: number): Event | undefined {
    this.#byEnd ??= this.#byStart.toSorted((one, other) => one.end - other.end || other.place - one.place);
    return this.#byEnd[countWhile(this.#byEnd, ({ end }) => end < time) - 1]?.event;
  }

  /** Those that touch a span, by start. */
  *#find(start: number, end: number): Generator<Entry<Event>, undefined> {
    for (let index = this.#findLasting(start, 0); ; index = this.#findLasting(start, index + 1)) {
      const entry = this.#byStart[index];
      if (!entry || entry.start > end) return;
      yield entry;
    }
  }

  /** The first place from another one on in `#byStart` whose event lasts until a time or longer. */
  #findLasting(time: number, from: number): number {
    let node = this.#firstLeaf + from;
    while (this.#latestEndBelow(node) < time) {
      while (node % 2 === 1) node = (node - 1) / 2; // nothing of this part lies further on
      if (node === 0) return this.#byStart.length;
      node++;
    }
    while (node < this.#firstLeaf) {
      node *= 2;
      if (this.#latestEndBelow(node) < time) node++;
    }
    return node - this.#firstLeaf;
  }

  #latestEndBelow(node: number): number {
    return this.#latestEnds[node] ?? Number.NEGATIVE_INFINITY;
  }
}
