import { northGate } from './northGate';
import type { Recorder } from './records';
import { system } from './systems';

/** Like North Gate, but so old that it tells nothing of permissions, and answers a log-in with the session alone. */
export const boathouse = (): Recorder => ({
  ...northGate(),
  id: 5,
  name: 'Boathouse',
  reports: 'nothing',
  firstSession: 0x5b,
  address: '10.50.0.11',
  macAddress: '00-16-3E-50-00-11',
  system: system('SN-0105', { version: '3.6.2', model: 'NVR-4' }),
});
