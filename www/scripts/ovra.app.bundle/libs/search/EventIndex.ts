/** What has a beginning and an end. */
type Spanning = { readonly start: Date; readonly end: Date };

type Entry<Event> = { event: Event; start: number; end: number; place: number };

/** Finds events by their times without walking through all of them. They may overlap and come in any order. */
export class EventIndex<Event extends Spanning> {
  /** By start; of equal ones, in the order given. */
  readonly #byStart: readonly Entry<Event>[];
  /** The latest end of each event and all those before it. */
  readonly #latestEnds: Float64Array;
  #byEnd: readonly Entry<Event>[] | undefined;

  constructor(events: readonly Event[]) {
    const entries = events.map((event, place) => ({
      event,
      start: event.start.getTime(),
      end: event.end.getTime(),
      place,
    }));
    this.#byStart = entries.sort((one, other) => one.start - other.start);
    this.#latestEnds = new Float64Array(entries.length);
    let latest = Number.NEGATIVE_INFINITY;
    for (const [index, { end }] of entries.entries()) {
      latest = Math.max(latest, end);
      this.#latestEnds[index] = latest;
    }
  }

  /** Whether some event covers a time, its ends included. */
  covers(time: number): boolean {
    const count = countWhile(this.#byStart, ({ start }) => start <= time);
    return count > 0 && (this.#latestEnds[count - 1] ?? time) >= time;
  }

  /** Those that touch a span, by start. */
  *within(start: number, end: number): Generator<Event> {
    // No event before the first one whose latest end reaches the span can touch it.
    const first = countWhile(this.#latestEnds, (latest) => latest < start);
    for (let index = first; index < this.#byStart.length; index++) {
      const entry = this.#byStart[index];
      if (!entry || entry.start > end) return;
      if (entry.end >= start) yield entry.event;
    }
  }

  /** Those that cover a time, in the order given. */
  at(time: number): Event[] {
    return this.touching(time, time);
  }

  /** The same for a span. */
  touching(start: number, end: number): Event[] {
    const last = countWhile(this.#byStart, (entry) => entry.start <= end);
    const found: Entry<Event>[] = [];
    for (let index = last - 1; index >= 0 && (this.#latestEnds[index] ?? start) >= start; index--) {
      const entry = this.#byStart[index];
      if (entry && entry.end >= start) found.push(entry);
    }
    return found.sort((one, other) => one.place - other.place).map(({ event }) => event);
  }

  /** The one that begins next after a time. */
  firstAfter(time: number): Event | undefined {
    return this.#byStart[countWhile(this.#byStart, ({ start }) => start <= time)]?.event;
  }

  /** The one that ended last before a time. */
  lastBefore(time: number): Event | undefined {
    this.#byEnd ??= this.#byStart.toSorted((one, other) => one.end - other.end || one.place - other.place);
    const byEnd = this.#byEnd;
    const latest = byEnd[countWhile(byEnd, ({ end }) => end < time) - 1]?.end;
    return latest === undefined ? undefined : byEnd[countWhile(byEnd, ({ end }) => end < latest)]?.event;
  }
}

/** How many items at the beginning of a list pass a test that none passes after the first that doesn't. */
function countWhile<Item>(items: ArrayLike<Item>, passes: (item: Item) => boolean): number {
  let [low, high] = [0, items.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (passes(items[middle] as Item)) low = middle + 1;
    else high = middle;
  }
  return low;
}
