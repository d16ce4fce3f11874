const HOUR = 3_600_000;

/** A time as the fields of a form hold it: `date` such as 2026-03-07, `time` such as 21:05:07.000. */
export type ClockFields = { readonly date: string; readonly time: string };

/** A clock by which times are read: that of this device, with all its changes, or that of a recorder. */
export class Clock {
  /** @param offset how far a recorder is from UTC, in hours, east of it positive; without one this device's clock counts */
  constructor(readonly offset?: number) {}

  get isOfRecorder(): boolean {
    return this.offset !== undefined;
  }

  /** How far it is from UTC at an instant, in hours. */
  offsetAt(instant: Date): number {
    return this.offset ?? 0 - instant.getTimezoneOffset() / 60;
  }

  fieldsOf(instant: Date): ClockFields {
    const shown = new Date(instant.getTime() + this.offsetAt(instant) * HOUR).toISOString();
    return { date: shown.slice(0, 10), time: shown.slice(11, 23) };
  }

  /** The instant at which it shows something, or nothing where the fields hold no time. */
  read({ date, time }: ClockFields): Date | undefined {
    const instant =
      this.offset === undefined
        ? new Date(`${date}T${time}`)
        : new Date(Date.parse(`${date}T${time}Z`) - this.offset * HOUR);
    return Number.isNaN(instant.getTime()) ? undefined : instant;
  }

  /** Such as GMT+5:30. The same in every language. */
  zoneText(instant: Date): string {
    const minutes = Math.round(this.offsetAt(instant) * 60);
    const size = Math.abs(minutes);
    return `GMT${minutes < 0 ? '-' : '+'}${Math.floor(size / 60)}:${`${size % 60}`.padStart(2, '0')}`;
  }
}

export const deviceClock = new Clock();
