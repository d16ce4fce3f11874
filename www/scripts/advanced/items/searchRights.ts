import type { Server } from '../../api-v2/Server';

type SearchRight = 'cameras' | 'saveImage' | 'exportVideo';

/** Whether a system lets its user do something with recordings at the moment. A log-in may change it, so nobody keeps the answer. */
export const isSearchGranted = (server: Server, right: SearchRight): boolean =>
  server.getCurrentPermissions()?.searchPermissions?.[right] === true;

/** Whether any system grants it. Those behind one that has yet to say what it grants don't count. */
export function isSearchGrantedSomewhere(servers: readonly Server[], right: SearchRight): boolean {
  const unknown = servers.findIndex((server) => !server.getCurrentPermissions());
  return servers.slice(0, unknown < 0 ? undefined : unknown).some((server) => isSearchGranted(server, right));
}
