import type { Server } from '../../api-v2/Server';
import type { SystemRecord } from '../core/records';

/** A system of which nothing but its name is known yet. */
export const createSystem = (server: Server): SystemRecord => ({
  server,
  cameras: [],
  devices: [],
  audio: [],
  triggers: [],
  loaded: false,
});
