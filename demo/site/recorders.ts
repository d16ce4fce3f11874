import type { RecorderName } from '../steering';
import { boathouse } from './boathouse';
import { campus } from './campus';
import { depot } from './depot';
import { factory } from './factory';
import { fieldStation } from './fieldStation';
import { northGate } from './northGate';
import { oldMill } from './oldMill';
import type { Recorder, RecorderOptions } from './records';
import { testRoom } from './testRoom';
import { warehouse } from './warehouse';

/** The recorders that a demo web service can have, by the names that switch them on. Each call makes a new one. */
export const recorders: Record<RecorderName, (options: RecorderOptions) => Recorder> = {
  depot,
  northGate,
  warehouse,
  oldMill,
  boathouse,
  testRoom,
  campus,
  fieldStation,
  factory,
};

/** One of several recorders of a name differs from the first in its name, id, hardware address and sessions. */
export function createRecorder(name: RecorderName, options: RecorderOptions): Recorder {
  const { earlier } = options;
  const recorder = recorders[name](options);
  // Clients change them, and no other web service may notice.
  recorder.cameras = structuredClone(recorder.cameras).map((camera) => ({ ...camera, signal: {} }));
  recorder.audioDevices = structuredClone(recorder.audioDevices);
  if (earlier === 0) return recorder;
  return {
    ...recorder,
    id: recorder.id + 100 * earlier,
    name: `${recorder.name} ${earlier + 1}`,
    macAddress: laterAddress(recorder.macAddress, earlier),
    firstSession: recorder.firstSession + 0x100000 * earlier,
  };
}

/** The last number but one counts the recorders of a name. */
const laterAddress = (macAddress: string, earlier: number): string =>
  macAddress.replace(/..(?=-..$)/, earlier.toString(16).toUpperCase().padStart(2, '0'));
