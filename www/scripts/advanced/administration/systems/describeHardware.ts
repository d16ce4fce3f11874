import { Clock } from '@brinmoor/recordings';
import type { SystemHardwareInfo } from '../../../api-v2/admin/SystemConfig';
import { IETF2Date } from '../../../api-v2/util/dates';
import { dateString, timeString } from '../../core/dates';
import { _ } from '../../core/texts';
import { modelText } from './systemColumns';

const UTC = new Clock(0);

/** What a recorder tells of its hardware, line by line. What it doesn't tell is empty. */
export const describeHardware = (hardware: SystemHardwareInfo): string[] => [
  hardware.serialNumber,
  modelText(hardware.modelNumber),
  hardware.motherboard,
  hardware.bios,
  hardware.processor,
  memoryText(hardware.totalMemory),
  hardware.os,
  startText(hardware.runningSince),
];

/** Whole units of a thousand, as in 17 GB. What is no number stays as it came. */
export function memoryText(bytes: string | number): string {
  const size = Number(bytes);
  if (`${bytes}`.trim() === '' || size === 0) return '';
  if (!(size >= 1 && size < Number.POSITIVE_INFINITY)) return `${bytes}`;
  const units = [_('B'), _('KB'), _('MB'), _('GB'), _('TB'), _('PB')];
  const power = Math.min(Math.floor(Math.log10(size) / 3), units.length - 1);
  const count = Math.trunc(Number((size / 1000 ** power).toPrecision(3)));
  return `${count} ${units[power]}`;
}

/** In the digits of the recorder, whatever the browser's time zone. */
export function startText(since: string | number | null): string {
  if (since === null || since === '') return '';
  const moment = IETF2Date(since) ?? new Date(since);
  if (Number.isNaN(moment.getTime())) return `${since}`;
  return `${dateString(moment, UTC)} ${timeString(moment, UTC)}`;
}
