import type { SystemRecord } from '../core/records';
import { endLogin } from './endLogin';
import { forgetUser, switchOffHeld } from './forgetUser';
import { forgetProofs } from './logIn';

/** Disconnects a system, whatever it was doing. What is answered later is dropped. */
export function logOut(system: SystemRecord): void {
  switchOffHeld(system);
  endLogin(system);
  forgetProofs(system);
  forgetUser(system, 'idle');
}
