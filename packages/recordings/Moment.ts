import { type Clock, type ClockFields, deviceClock } from './Clock';

/**
 * An instant, and the clock by which the user reads it. Whatever has been found or played is known by its instant. Of what
 * somebody has picked, only the digits are sure: they mean the clock of whatever is looked at next.
 */
export class Moment {
  constructor(
    readonly instant: Date,
    readonly clock: Clock = deviceClock,
    readonly isPicked = false,
  ) {}

  /** Nothing where the fields hold no time. */
  static pick(fields: ClockFields, clock: Clock): Moment | undefined {
    const instant = clock.read(fields);
    return instant && new Moment(instant, clock, true);
  }

  get fields(): ClockFields {
    return this.clock.fieldsOf(this.instant);
  }

  /** What it is once the user goes on to something that has another clock. */
  on(clock: Clock): Moment {
    if (clock.offset === this.clock.offset) return this;
    return this.isPicked ? this.withDigitsOn(clock) : new Moment(this.instant, clock);
  }

  /** The time at which another clock shows the same. It counts as picked: somebody has chosen that clock for these digits. */
  withDigitsOn(clock: Clock): Moment {
    return Moment.pick(this.fields, clock) ?? this;
  }
}
