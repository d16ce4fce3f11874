import type { RecorderName } from '../steering';
import { depot } from './depot';
import { northGate } from './northGate';
import { oldMill } from './oldMill';
import type { Recorder } from './records';
import { warehouse } from './warehouse';

/** The recorders that a demo web service can have, by the names that switch them on. Each call makes a new one. */
export const recorders: Record<RecorderName, () => Recorder> = { depot, northGate, warehouse, oldMill };
