import { triggerState } from '../../api-v2/head/states';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems } from '../state/queries';
import { forgetRights } from '../state/rights';
import { state } from '../state/state';
import { beginStep, type Progress } from './progress';
import { forgetLists } from './systemLists';

/**
 * Switches off what the user holds on, under the log-in that the system has now. Where that is somebody else's and may not do so, a
 * trigger goes off by itself a moment later.
 */
export function switchOffHeld({ server, triggers }: SystemRecord): void {
  // It may be reported as off: somebody else has switched it, or the report is older.
  const held = state.userActivatedTriggers.filter((trigger) => trigger.server.id === server.id);
  const reported = triggers.filter((trigger) => trigger.state === triggerState.on);
  for (const trigger of new Set([...held, ...reported])) publish('deactivateTrigger', trigger);
}

/** Takes from the page what a system has shown to a user who has left, or after whom somebody else has logged in. */
export function forgetUser(system: SystemRecord, next: Progress): void {
  const { server } = system;
  forgetRights(server);
  forgetLists(system);
  system.loaded = false;
  beginStep(system, next);
  publish('serverLoggedOut', system);
  tellOutside(({ Actions }) => Actions.ServerActions.serverLoggedOut(server));
  publish('loadedServersChanged', getLoadedSystems());
}
