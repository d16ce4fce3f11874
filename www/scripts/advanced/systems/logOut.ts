import type { Trigger } from '../../api-v2/events/Trigger';
import { triggerState } from '../../api-v2/head/states';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems } from '../state/queries';
import { forgetRights } from '../state/rights';
import { state } from '../state/state';
import { endLogin } from './endLogin';
import { forgetProofs } from './logIn';
import { beginStep } from './progress';
import { forgetLists } from './systemLists';

/** Disconnects a system, whatever it was doing. What is answered later is dropped. */
export function logOut(system: SystemRecord): void {
  const { server } = system;
  for (const trigger of listSwitchedOn(system)) publish('deactivateTrigger', trigger);
  endLogin(system);
  forgetProofs(system);
  forgetRights(server);
  forgetLists(system);
  system.loaded = false;
  beginStep(system, 'idle');
  publish('serverLoggedOut', system);
  tellOutside(({ Actions }) => Actions.ServerActions.serverLoggedOut(server));
  publish('loadedServersChanged', getLoadedSystems());
}

/** What the user holds on may be reported as off: somebody else has switched it, or the report is older. */
function listSwitchedOn({ server, triggers }: SystemRecord): Set<Trigger> {
  const held = state.userActivatedTriggers.filter((trigger) => trigger.server.id === server.id);
  return new Set([...held, ...triggers.filter((trigger) => trigger.state === triggerState.on)]);
}
