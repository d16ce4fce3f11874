import { northGate } from './northGate';
import type { Recorder } from './records';
import { system } from './systems';
import { administrators } from './userGroups';

/**
 * Open to anyone. It holds the same ids as North Gate, so that an id alone never tells whose camera it is, and lies
 * in a time zone that isn't whole hours away.
 */
export const warehouse = (): Recorder => ({
  ...northGate(),
  id: 12,
  name: 'Warehouse',
  needsLogin: false,
  firstSession: 0x2f,
  address: '10.10.0.11',
  macAddress: '00-16-3E-10-00-12',
  minutesEastOfGreenwich: 330,
  system: system('SN-1012'),
  passthrough: { ...administrators(), name: 'Passthrough' },
});
