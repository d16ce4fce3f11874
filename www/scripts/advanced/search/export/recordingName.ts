import type { Clock } from '@brinmoor/recordings';
import { compact } from 'es-toolkit';
import { dateString, timeString } from '../../core/dates';
import { _ } from '../../core/texts';
import { findTellingSystem } from '../../items/namesakes';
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
  const subject = input ? compact([findTellingSystem(input), input.name]).join('-') : _('Export');
  // Whoever gets the file doesn't know by which clock it was named.
  const name = `${subject}-${dateString(time, clock)}-${timeString(time, clock)} ${clock.zoneText(time)}`;
  return name.replaceAll(FORBIDDEN, '-');
}
