import type { Server } from '../../api-v2/Server';
import type { Service } from '../../api-v2/Service';
import { publish } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems, getSystem } from '../state/queries';
import { state } from '../state/state';
import { createSystem } from './createSystem';
import { ListLink } from './Link';
import { followRights } from './loadSystem';
import { byName } from './order';
import { beginStep } from './progress';
import { serviceLinks } from './serviceLinks';
import { tellName } from './tellName';

/** Keeps the list of systems as the web service has it. */
export function keepSystems(service: Service, onFailure?: () => void): void {
  const link = new ListLink<Server>({
    send: (callback) => service.getServers(callback),
    update: (known, listed) => known.renew(listed),
    take: (listed) => takeSystems(listed, link.isDoubted()),
    lacksAny,
    onFailure,
  });
  serviceLinks.systems = link;
  void link.ask();
}

/** One that is listed later than others starts like them, also when it comes back. An empty list is told of once it is believed. */
function takeSystems(listed: readonly Server[], isDoubted: boolean): void {
  const ids = new Set(listed.map(({ id }) => id));
  const systems = state.serversInfo.map(({ instance }) => instance);
  letGo(systems.filter(({ server }) => !ids.has(server.id)));
  for (const server of listed) tellName(server);
  for (const system of getLoadedSystems()) followRights(system);
  const all = listed.toSorted(byName).map((server) => getSystem(server.id) ?? createSystem(server));
  const added = all.filter(({ server }) => !getSystem(server.id));
  if (added.length > 0 || (state.serversInfo.length === 0 && !isDoubted)) {
    publish('serverListRetrieved', all, added);
  }
}

/**
 * The web service has these systems no more, and would answer no request for them. What the user has chosen and arranged of them
 * waits for their return.
 */
function letGo(gone: SystemRecord[]): void {
  const loaded = gone.filter((system) => system.loaded);
  for (const system of gone) {
    publish('withdrawLoginQuestion', system.server.id);
    system.server.forgetLogin();
    system.loaded = false;
    beginStep(system, 'idle');
  }
  publish('serverListRenewed', gone);
  if (loaded.length > 0) publish('loadedServersChanged', getLoadedSystems());
  for (const { server } of loaded) publish('serverLoaded', server.id, false);
  for (const { server } of gone) publish('serverCamerasUpdated', server, []);
}

/** Whether a system isn't listed that the user keeps connected, or that a panel waits for. */
function lacksAny(): boolean {
  const awaited = [...state.awaited.items.values()].map(({ serverId }) => serverId);
  return [...state.localStorageInfo.enabled, ...awaited].some((id) => !getSystem(id));
}
