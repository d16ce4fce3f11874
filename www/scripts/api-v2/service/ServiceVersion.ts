/** The version of a web service, in four numbers that decide from left to right. */
export class ServiceVersion {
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

  equals(other: ServiceVersion): boolean {
    return this.#compare(other) === 0;
  }

  lessThan(other: ServiceVersion): boolean {
    return this.#compare(other) < 0;
  }

  greaterThan(other: ServiceVersion): boolean {
    return this.#compare(other) > 0;
  }

  /** Takes over a dotted text; pieces that are no numbers are skipped. False when it doesn't hold four numbers. */
  populateFromString(text: string): boolean {
    const numbers = text
      .split('.')
      .map((piece) => Number.parseInt(piece, 10))
      .filter((number) => !Number.isNaN(number));
    const [major, minor, build, qfe, ...more] = numbers;
    if (major === undefined || minor === undefined || build === undefined || qfe === undefined) return false;
    if (more.length > 0) return false;
    Object.assign(this, { major, minor, build, qfe });
    return true;
  }

  #compare(other: ServiceVersion): number {
    return (
      this.major - other.major || this.minor - other.minor || this.build - other.build || this.qfe - other.qfe
    );
  }
}
