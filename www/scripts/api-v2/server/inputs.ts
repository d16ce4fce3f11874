import { SerialDevice } from '../events/SerialDevice';
import type { ItemId } from '../ItemId';
import { AudioDevice } from '../video/AudioDevice';
import { Camera } from '../video/Camera';

/** What a recorder keeps recordings of. */
export type RecordedInput = Camera | AudioDevice | SerialDevice;

type InputsByKind = { cameras: Camera[]; audioInputs: AudioDevice[]; serialInputs: SerialDevice[] };

/** Each kind in the order given. Ids are unique within a kind only. */
export const splitInputs = (inputs: readonly RecordedInput[]): InputsByKind => ({
  cameras: inputs.filter((input) => input instanceof Camera),
  audioInputs: inputs.filter((input) => input instanceof AudioDevice),
  serialInputs: inputs.filter((input) => input instanceof SerialDevice),
});

export const idsOf = (inputs: readonly RecordedInput[]): ItemId[] => inputs.map(({ id }) => id);
