import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { populateMissingPermissions } from './populateMissingPermissions';

/** Asks which recorders there are, and decides what they don't say. */
export const listServers = (service: Service, callback: Callback<[servers: Server[]]>): void =>
  service.getServers((status, servers) => {
    servers?.forEach(populateMissingPermissions);
    callback(status, servers);
  });
