import type { H264Trait } from '../clips/h264Traits';
import type { RecorderName } from '../steering';
import { boathouse } from './boathouse';
import { depot } from './depot';
import { northGate } from './northGate';
import { oldMill } from './oldMill';
import type { Recorder } from './records';
import { testRoom } from './testRoom';
import { warehouse } from './warehouse';

/** The recorders that a demo web service can have, by the names that switch them on. Each call makes a new one. */
export const recorders: Record<RecorderName, (h264: readonly H264Trait[]) => Recorder> = {
  depot,
  northGate,
  warehouse,
  oldMill,
  boathouse,
  testRoom,
};

/** @param earlier how many of the same name there are already: the next one differs in its name, id and sessions */
export function createRecorder(name: RecorderName, earlier: number, h264: readonly H264Trait[]): Recorder {
  const recorder = recorders[name](h264);
  recorder.cameras = structuredClone(recorder.cameras); // clients change them, and no other web service may notice
  if (earlier === 0) return recorder;
  return {
    ...recorder,
    id: recorder.id + 100 * earlier,
    name: `${recorder.name} ${earlier + 1}`,
    firstSession: recorder.firstSession + 0x100000 * earlier,
  };
}
