import type { Clock } from '@brinmoor/recordings';
import { dateString, timeString } from '../../core/dates';
import { _ } from '../../core/texts';
import { nameInPlace } from '../../items/nameInPlace';
import type { Input } from '../sourceOf';

/** What no file system has in a name. */
const FORBIDDEN = /[\\/:*?"<>|]/g;

/**
 * The name of a file with what was recorded at a time or from then on, without its ending.
 *
 * @param input the only one in the file
 * @param clock by which the user reads the time
 */
export function recordingName(input: Input | undefined, time: Date, clock: Clock): string {
  const subject = input ? nameInPlace(input) : _('Export');
  // Whoever gets the file doesn't know by which clock it was named.
  const name = `${subject}-${dateString(time, clock)}-${timeString(time, clock)} ${clock.zoneText(time)}`;
  return name.replaceAll(FORBIDDEN, '-');
}
