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

/** Those that let nobody in without a log-in. */
export const LOCKED: readonly RecorderName[] = ['northGate', 'boathouse', 'fieldStation'];

/** One of several recorders of a name differs from the first in its name, id, serial number, addresses and sessions. */
export function createRecorder(name: RecorderName, options: RecorderOptions): Recorder {
  const { earlier, isStranger = false } = options;
  // Clients may change almost all of it, and no other web service may notice. What makes text can't be copied.
  const { serial, ...changeable } = recorders[name](options);
  const recorder: Recorder = { ...structuredClone(changeable), serial };
  if (isStranger) Object.assign(recorder, otherHardware(recorder));
  const signals = new Map(recorder.cameras.map(({ id }) => [id, {}]));
  recorder.cameras = recorder.cameras.map((camera) => ({
    ...camera,
    signal: signals.get(camera.parent ?? camera.id),
  }));
  if (earlier === 0) return recorder;
  return {
    ...recorder,
    id: recorder.id + 100 * earlier,
    name: `${recorder.name} ${earlier + 1}`,
    address: recorder.address.replace(/\d+$/, (host) => `${Number(host) + earlier}`),
    macAddress: laterAddress(recorder.macAddress, earlier),
    system: { ...recorder.system, serial: `${recorder.system.serial}-${earlier + 1}` },
    firstSession: recorder.firstSession + 0x100000 * earlier,
  };
}

const otherHardware = ({ system, macAddress }: Recorder): Partial<Recorder> => ({
  system: { ...system, serial: system.serial.replace('SN', 'XN') },
  macAddress: macAddress.replace(/^../, '02'),
});

/** The last number but one counts the recorders of a name. */
const laterAddress = (macAddress: string, earlier: number): string =>
  macAddress.replace(/..(?=-..$)/, earlier.toString(16).toUpperCase().padStart(2, '0'));
