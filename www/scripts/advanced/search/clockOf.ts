import { Clock, deviceClock } from '@brinmoor/recordings';
import type { Server } from '../../api-v2/Server';

/** By which a search is read: that of its system, or the browser's, also where the system tells no time zone. */
export const clockOf = (server: Server, isServerTime: boolean): Clock =>
  isServerTime ? new Clock(server.getTimeZone()) : deviceClock;
