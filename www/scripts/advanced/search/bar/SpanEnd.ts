import type { SearchClock } from '../../core/SearchClock';

/**
 * The date and the time at one end of a span, as two fields. They show minutes. What is shorter stays with the time for as
 * long as the user changes nothing.
 */
export class SpanEnd {
  #shown = { date: '', time: '', rest: '' };

  constructor(
    readonly date: HTMLInputElement,
    readonly time: HTMLInputElement,
  ) {}

  show(moment: Date, clock: SearchClock): void {
    const { date, time } = clock.fieldsOf(moment);
    this.#shown = { date, time: time.slice(0, 5), rest: time.slice(5) };
    this.date.value = date;
    this.time.value = this.#shown.time;
  }

  read(clock: SearchClock): Date | undefined {
    const { date, time, rest } = this.#shown;
    const isUntouched = this.date.value === date && this.time.value === time;
    return clock.read({ date: this.date.value, time: isUntouched ? `${time}${rest}` : this.time.value });
  }

  /** Nothing has been recorded after the present moment. */
  limit(clock: SearchClock): void {
    const now = clock.timeOf(new Date());
    const today = clock.fieldsOf(now);
    this.date.max = today.date;
    const chosen = this.read(clock);
    if (chosen && chosen > now) this.show(now, clock);
  }
}
