import { findListedCamera } from './findCamera';
import { Refusal } from './Refusal';
import { hasSerial } from './rights';
import type { AudioDevice, Camera } from './site/records';
import { type Visitor, visibleAudio } from './visitors';

export type Inputs = { cameras: Camera[]; microphones: AudioDevice[] };

/** What a request about recordings names. One input that the visitor doesn't have refuses all of it. */
export function findInputs(visitor: Visitor, data: URLSearchParams): Inputs {
  const { uart, ip } = visitor.recorder.serial;
  const serials = [...uart, ...ip].filter(({ id }) => hasSerial(visitor.group, id));
  for (const id of data.getAll('serial')) findDevice(serials, id); // no reply tells more of them
  return {
    cameras: data.getAll('camera').map((id) => findListedCamera(visitor, id)),
    microphones: data.getAll('audio').map((id) => findDevice(visibleAudio(visitor), id)),
  };
}

export function findDevice<Device extends { id: number }>(
  devices: readonly Device[],
  named: string | null,
): Device {
  const device = devices.find(({ id }) => `${id}` === named);
  if (!device) throw new Refusal('Unknown device', 404);
  return device;
}
