import type { Server } from '../../api-v2/Server';
import type { SystemRecord } from '../core/records';
import { tellName } from './tellName';

const records = new WeakMap<Server, SystemRecord>();

/** A system of which nothing but its name is known yet, or the one of before, whose cameras panels may still hold. */
export function createSystem(server: Server): SystemRecord {
  const known = records.get(server);
  if (known) return known;
  const system = { server, cameras: [], devices: [], audio: [], triggers: [], loaded: false };
  records.set(server, system);
  tellName(server);
  return system;
}
