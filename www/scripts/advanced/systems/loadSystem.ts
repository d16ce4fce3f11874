import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems } from '../state/queries';
import type { Rank } from './ask';
import { endLogin } from './endLogin';
import { beginStep, isCurrent } from './progress';
import { listsOf } from './systemLists';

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

  system.loaded = cameras.state !== 'failed';
  if (!system.loaded) endLogin(system);
  beginStep(system, system.loaded ? 'loaded' : 'failed');
  publish('loadedServersChanged', getLoadedSystems());
  publish('serverLoaded', server.id, system.loaded);
  tellOutside(({ Actions }) => Actions.ServerActions.serverLoaded(server));
  if (system.loaded) void devices.ask();
}
