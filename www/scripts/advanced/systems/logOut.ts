import { triggerState } from '../../api-v2/head/states';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems } from '../state/queries';
import { endLogin } from './endLogin';
import { beginStep } from './progress';

/** Disconnects a system, whatever it was doing. What is answered later is dropped. */
export function logOut(system: SystemRecord): void {
  const { server, triggers } = system;
  for (const trigger of triggers) {
    if (trigger.state === triggerState.on) publish('deactivateTrigger', trigger);
  }
  endLogin(system);
  system.loaded = false;
  system.cameras = [];
  system.triggers = [];
  beginStep(system, 'idle');
  publish('serverLoggedOut', system);
  tellOutside(({ Actions }) => Actions.ServerActions.serverLoggedOut(server));
  publish('loadedServersChanged', getLoadedSystems());
}
