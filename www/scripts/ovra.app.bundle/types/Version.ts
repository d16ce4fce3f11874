import { FourPartVersion } from '../../api-v2/util/FourPartVersion';

/** The version of this client, of the one that wrote a backup, or of a recorder. */
export class Version extends FourPartVersion {
  /** Nothing unless the text has exactly four parts, each of which begins with a number. */
  static populateFromString(text = ''): Version | undefined {
    const parts = text.split('.').map((part) => Number.parseInt(part, 10));
    return parts.length === 4 && !parts.some(Number.isNaN) ? new Version(...parts) : undefined;
  }
}
