import type { System } from './records';
import { daysAgo } from './times';

export const GIGABYTE = 2 ** 30;

/** The insides of a recorder. All of the site are built alike; `differences` says what isn't. */
export const system = (serial: string, differences: Partial<System> = {}): System => ({
  version: '8.2.0',
  model: 'NVR-8',
  serial,
  motherboard: 'RB-300',
  bios: '1.14',
  processor: '4 × 2.8 GHz',
  totalMemory: 8 * GIGABYTE,
  os: 'Linux',
  runningSince: daysAgo(21, '03:10:00'),
  isUtf8: true,
  plugins: [
    { name: 'Audio', filename: 'audio.so', version: '1.2', isOpen: true, openCode: 0 },
    { name: 'IP Cameras', filename: 'ipcameras.so', version: '3.0', isOpen: true, openCode: 0 },
    { name: 'Serial Data', filename: 'serial.so', version: '1.0', isOpen: true, openCode: 0 },
  ],
  ...differences,
});
