import type { Server } from '../../api-v2/Server';

/** What a user may be allowed to do with a system in live mode. */
export type LiveRight = 'cameras' | 'views' | 'maps' | 'groups' | 'ptz';

/** Whether a system lets its user do something in live mode at the moment. A log-in may change it, so nobody keeps the answer. */
export function isAllowed(server: Server, right: LiveRight): boolean {
  const rights = server.getCurrentPermissions()?.livePermissions;
  return rights?.base === true && rights[right];
}
