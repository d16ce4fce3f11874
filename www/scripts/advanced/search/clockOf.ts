import { Clock, deviceClock } from '@brinmoor/recordings';
import type { Server } from '../../api-v2/Server';

/** By which a search is read: that of its system, or the browser's. */
export const clockOf = ({ gmtOffset }: Server, isServerTime: boolean): Clock =>
  isServerTime ? new Clock(gmtOffset) : deviceClock;
