import { FourPartVersion } from '../util/FourPartVersion';

/** The version of a web service. */
export class ServiceVersion extends FourPartVersion {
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
}
