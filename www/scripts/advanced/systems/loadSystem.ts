import type { Rank } from '@brinmoor/chain/sendInTurn';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems, getServerInfo } from '../state/queries';
import { haveRightsChanged, noteRights } from '../state/rights';
import { endLogin } from './endLogin';
import { beginStep, isCurrent, isUnderWay } from './progress';
import { believeLists, listsOf } from './systemLists';
import { tellOfAbsence } from './tellOfAbsence';

/** Loads a system anew that grants something else by now, as one may that is open to all. What it shows stays until then. */
export function followRights(system: SystemRecord): void {
  // A log-in that is under way brings its own.
  if (!system.loaded || isUnderWay(system) || !haveRightsChanged(system.server)) return;
  believeLists(system);
  void loadSystem(system);
}

/** Fetches what a system holds, under the log-in that it has. It is loaded with its cameras, and the rest follows. */
export async function loadSystem(system: SystemRecord, rank: Rank = 'load'): Promise<void> {
  const { server } = system;
  const step = beginStep(system, 'loading');
  if (server.sessionId === '-1') server.sessionId = server.id; // how some web services name a system without a log-in
  const { cameras, triggers, devices } = listsOf(system);
  const haveCome = cameras.ask(rank);
  void triggers.ask(rank);
  await haveCome;
  if (!isCurrent(system, step)) return;

  noteRights(server);
  system.loaded = cameras.state !== 'failed';
  // Another attempt that fails is no news, and of a system that was lost its panels tell.
  const isNews = !system.loaded && !server.loginRequired && getServerInfo(server)?.loginFailed === false;
  if (!system.loaded) endLogin(system);
  beginStep(system, system.loaded ? 'loaded' : 'failed');
  publish('loadedServersChanged', getLoadedSystems());
  publish('serverLoaded', server.id, system.loaded);
  tellOutside(({ Actions }) => Actions.ServerActions.serverLoaded(server));
  if (system.loaded) void devices.ask();
  if (isNews) void tellOfAbsence(system);
}
