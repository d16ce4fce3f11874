/** A version in four numbers that decide from left to right. */
export class FourPartVersion {
  constructor(
    public major = 0,
    public minor = 0,
    public build = 0,
    public qfe = 0,
  ) {}

  /** From major 19 on the minor number is a month and has two digits: 19.05.0.0, but 7.6.0.0. */
  toString(): string {
    const minor = this.major >= 19 ? String(this.minor).padStart(2, '0') : this.minor;
    return `${this.major}.${minor}.${this.build}.${this.qfe}`;
  }

  equals(other: FourPartVersion): boolean {
    return this.#compare(other) === 0;
  }

  lessThan(other: FourPartVersion): boolean {
    return this.#compare(other) < 0;
  }

  greaterThan(other: FourPartVersion): boolean {
    return this.#compare(other) > 0;
  }

  #compare(other: FourPartVersion): number {
    return (
      this.major - other.major || this.minor - other.minor || this.build - other.build || this.qfe - other.qfe
    );
  }
}
