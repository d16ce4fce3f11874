import { lastLike, Moment } from '@brinmoor/recordings';

/**
 * The date and the time at one end of a span, as two fields. They show minutes. What is shorter stays with the moment for as
 * long as the user changes nothing.
 */
export class SpanEnd {
  #shown: Moment;

  constructor(
    readonly edge: 'start' | 'end',
    readonly date: HTMLInputElement,
    readonly time: HTMLInputElement,
    initial: Date,
  ) {
    this.#shown = new Moment(initial);
    this.show(this.#shown);
  }

  /** The fields are read by its clock from now on. */
  show(moment: Moment): void {
    this.#shown = moment;
    const { date, time } = moment.fields;
    this.date.value = date;
    this.time.value = time.slice(0, 5);
  }

  /** Nothing where the fields hold no time. Of an hour that comes twice, a span has both. */
  read(): Moment | undefined {
    const { date, time } = this.#shown.fields;
    const isUntouched = this.date.value === date && this.time.value === time.slice(0, 5);
    if (isUntouched) return this.#shown;
    const { clock } = this.#shown;
    const picked = Moment.pick({ date: this.date.value, time: this.time.value }, clock);
    return picked && this.edge === 'end' ? new Moment(lastLike(picked.instant, clock), clock, true) : picked;
  }

  /** Goes on to another clock. Where the fields hold no time, the last one comes back. */
  change(change: (moment: Moment) => Moment): void {
    const changed = change(this.read() ?? this.#shown);
    if (changed.clock.offset !== this.#shown.clock.offset) this.show(changed);
  }

  /** Takes back what somebody has picked after the latest moment that can have been recorded. A search may have gone beyond that. */
  limit(latest: Date): void {
    const last = new Moment(latest, this.#shown.clock);
    this.date.max = last.fields.date;
    const chosen = this.read();
    if (!chosen?.isPicked || chosen.instant <= last.instant) return;
    // In the first of two hours that read alike, the second one lies ahead.
    const first = Moment.pick(chosen.fields, chosen.clock);
    this.show(first && first.instant <= last.instant ? first : last);
  }
}
