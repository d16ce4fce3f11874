import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import { type Mode, mode, type Sidebar, sidebar } from '../core/types';
import { getLoadedServers, getSystem } from './queries';

/** What a user may want to do live, each with the rights of which one is enough. */
const live = {
  // Each of these opens a list. What it holds can be watched.
  watch: ['cameras', 'views', 'groups', 'maps'],
  listCameras: ['cameras'],
  listViews: ['views'],
  listGroups: ['groups'],
  listMaps: ['maps'],
  steer: ['ptz'],
  replay: ['quickReplay'],
} as const;

/** The same for recordings. */
const search = { search: ['cameras'], saveRecorded: ['saveImage'], export: ['exportVideo'] } as const;

export type Deed = keyof typeof live | keyof typeof search;

/** Whether the user may do something with a camera, or with anything of a system, by what that one grants now. */
export function may(deed: Deed, item: Server | Camera): boolean {
  const server = 'server' in item ? item.server : item;
  if (deed === 'watch' && 'server' in item) {
    if (item.disabled || item.isSearchOnly) return false;
    if (!getSystem(server.id)?.loaded) return true; // nobody knows its rights before its log-in, and what is shown stays
  }
  const { livePermissions, searchPermissions } = server.getCurrentPermissions() ?? {};
  if (deed in live) return holdsAny(livePermissions, live[deed as keyof typeof live]);
  return holdsAny(searchPermissions, search[deed as keyof typeof search]);
}

/** Without `base`, nothing else counts. */
const holdsAny = <Right extends string>(
  granted: ({ base: boolean } & Record<Right, boolean>) | null | undefined,
  rights: readonly Right[],
): boolean => granted?.base === true && rights.some((right) => granted[right]);

/** Whether any loaded system grants it. Those behind one that has yet to say what it grants don't count. */
export function maySomewhere(deed: Deed, servers: readonly Server[] = getLoadedServers()): boolean {
  const unknown = servers.findIndex((server) => !server.getCurrentPermissions());
  return servers.slice(0, unknown < 0 ? undefined : unknown).some((server) => may(deed, server));
}

/** The right to the list of each section in live mode. */
const lists = { cameras: 'listCameras', views: 'listViews', groups: 'listGroups', maps: 'listMaps' } as const;

/** Whether a mode offers a section. A system that doesn't say what it grants takes nothing from the others. */
export function isSectionAllowed(wanted: Mode, section: Sidebar): boolean {
  const isGranted = (deed: Deed) => getLoadedServers().some((server) => may(deed, server));
  if (wanted === mode.live) return isGranted(lists[section]);
  return wanted === mode.search && section === sidebar.cameras && isGranted('search');
}

/** Whether the loaded systems let the user into a mode. The configuration is open to everyone. */
export const isModeAllowed = (wanted: Mode): boolean =>
  wanted === mode.configuration ||
  Object.values(sidebar).some((section) => isSectionAllowed(wanted, section));
