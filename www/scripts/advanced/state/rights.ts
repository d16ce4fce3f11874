import { rightsOf } from '../../api-v2/permissions/rights';
import type { UserPermissions } from '../../api-v2/permissions/UserPermissions';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import type { SystemRecord } from '../core/records';
import { type Mode, mode, type Sidebar, sidebar } from '../core/types';
import { state } from './state';

/** What each right takes of a system live. */
const live = {
  /** See live video, wherever it comes from. Each of the next four opens a list to choose from. */
  watch: 'base',
  listCameras: 'cameras',
  listViews: 'views',
  listGroups: 'groups',
  listMaps: 'maps',
  steer: 'ptz',
  replay: 'quickReplay',
} as const;

/** The same for recordings. */
const search = { search: 'cameras', saveRecorded: 'saveImage', export: 'exportVideo' } as const;

export type Right = keyof typeof live | keyof typeof search;

/** Whether the user may do something with a camera, or with anything of a system, by what that one grants now. */
export function may(right: Right, item: Server | Camera): boolean {
  const server = 'server' in item ? item.server : item;
  if (right === 'watch' && 'server' in item && (item.disabled || item.isSearchOnly)) return false;
  const { livePermissions, searchPermissions } = permissionsOf(server);
  // Without `base`, nothing of an area counts.
  return isLive(right)
    ? livePermissions?.base === true && livePermissions[live[right]]
    : searchPermissions?.base === true && searchPermissions[search[right]];
}

const isLive = (right: Right): right is keyof typeof live => right in live;

/** What each system has granted to the user who is logged in, or to everybody, when it was loaded last. */
const granted = new WeakMap<Server, { isLoggedIn: boolean; permissions: UserPermissions; text: string }>();

const describe = (server: Server) => JSON.stringify(rightsOf(server).permissions);

export const noteRights = (server: Server): void =>
  void granted.set(server, {
    isLoggedIn: server.isLoggedIn(),
    permissions: rightsOf(server).permissions,
    text: describe(server),
  });

/** The user has left. */
export const forgetRights = (server: Server): boolean => granted.delete(server);

export const haveRightsChanged = (server: Server): boolean => granted.get(server)?.text !== describe(server);

/** While a lost session is renewed, the last rights hold: nothing on the screen goes and comes back for that. */
function permissionsOf(server: Server): UserPermissions {
  const last = granted.get(server);
  return last?.isLoggedIn && !server.isLoggedIn() ? last.permissions : rightsOf(server).permissions;
}

/** Whether any of these grants it. Those behind one that has yet to say what it grants don't count. */
export function maySomewhere(right: Right, servers: readonly Server[]): boolean {
  const unknown = servers.findIndex((server) => !server.getCurrentPermissions());
  return servers.slice(0, unknown < 0 ? undefined : unknown).some((server) => may(right, server));
}

/** The right to the list of each section in live mode. */
const lists = { cameras: 'listCameras', views: 'listViews', groups: 'listGroups', maps: 'listMaps' } as const;

/** Whether a mode offers a section. A system that doesn't say what it grants takes nothing from the others. */
export function isSectionAllowed(wanted: Mode, section: Sidebar): boolean {
  const isInUse = ({ loaded, cameras }: SystemRecord) => loaded || cameras.length > 0;
  const isGranted = (right: Right) =>
    state.serversInfo.some(({ instance }) => isInUse(instance) && may(right, instance.server));
  if (wanted === mode.live) return isGranted(lists[section]);
  return wanted === mode.search && section === sidebar.cameras && isGranted('search');
}

/** Whether the systems in use let the user into a mode. The configuration is open to everyone. */
export const isModeAllowed = (wanted: Mode): boolean =>
  wanted === mode.configuration ||
  Object.values(sidebar).some((section) => isSectionAllowed(wanted, section));
