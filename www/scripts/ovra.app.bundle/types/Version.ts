import { FourPartVersion } from '../../api-v2/util/FourPartVersion';

/** The version of this client, of the one that wrote a backup, or of a recorder. */
export class Version extends FourPartVersion {
  /** Nothing unless the text has exactly four parts, each of which begins with a number. */
  static populateFromString(text?: string): Version | undefined {
    // A recorder may report `null` or a number, and every page asks for its version.
    const parts = String(text)
      .split('.')
      .map((part) => Number.parseInt(part, 10));
    return parts.length === 4 && !parts.some(Number.isNaN) ? new Version(...parts) : undefined;
  }
}
