import { dateString, timeString, userTimeZoneOffset, zoneAt } from './dates';

const HOUR = 3_600_000;

/** A time as fields of a form hold it: `date` such as 2026-03-07, `time` such as 21:05:07.000. */
export type ClockFields = { date: string; time: string };

/**
 * The clock that the user reads a search by: the browser's, or that of the recorder. The messages of a search carry the
 * instant, moved by how far the two clocks are apart. Whatever leaves for the web service, or for the page's address, is
 * taken back to the instant here, and whatever arrives is moved here.
 */
export class SearchClock {
  /** How far the times in messages are ahead of the instants that they mean, in milliseconds. */
  readonly difference: number;

  /** @param offset how far the recorder is from UTC, in hours, which may be broken ones */
  constructor(
    readonly isServerTime = false,
    readonly offset = 0,
  ) {
    this.difference = isServerTime ? (offset - userTimeZoneOffset()) * HOUR : 0;
  }

  instantOf(time: Date): Date {
    return new Date(time.getTime() - this.difference);
  }

  timeOf(instant: Date): Date {
    return new Date(instant.getTime() + this.difference);
  }

  /** Such as 03/07/2026. */
  dateText(time: Date): string {
    const instant = this.instantOf(time);
    return dateString(instant, this.#zoneAt(instant));
  }

  /** Such as 09:05:07 PM. */
  timeText(time: Date): string {
    const instant = this.instantOf(time);
    return timeString(instant, this.#zoneAt(instant));
  }

  /** Such as GMT+5:30. The same in every language. */
  zoneText(time: Date): string {
    const minutes = Math.round(this.#zoneAt(this.instantOf(time)) * 60);
    const size = Math.abs(minutes);
    return `GMT${minutes < 0 ? '-' : '+'}${Math.floor(size / 60)}:${`${size % 60}`.padStart(2, '0')}`;
  }

  fieldsOf(time: Date): ClockFields {
    const instant = this.instantOf(time);
    const shown = new Date(instant.getTime() + this.#zoneAt(instant) * HOUR).toISOString();
    return { date: shown.slice(0, 10), time: shown.slice(11, 23) };
  }

  /** Reads the fields of a form, or gives nothing where they hold no time. */
  read({ date, time }: ClockFields): Date | undefined {
    const instant = this.isServerTime
      ? new Date(Date.parse(`${date}T${time}Z`) - this.offset * HOUR)
      : new Date(`${date}T${time}`);
    return Number.isNaN(instant.getTime()) ? undefined : this.timeOf(instant);
  }

  /** Whether a time lies on a later day than another one, which is now where none is given. */
  isOnLaterDay(time: Date, than = this.timeOf(new Date())): boolean {
    return this.fieldsOf(time).date > this.fieldsOf(than).date;
  }

  #zoneAt(instant: Date): number {
    return this.isServerTime ? this.offset : zoneAt(instant);
  }
}
