import { NalType, splitUnits, typeOf } from '@brinmoor/renderer/h264';

const BASELINE = 66;
/** Level 5.2. */
const HIGHEST_LEVEL = 52;

/** Whether a stream is of the kind that panels decode. Only a frame with its parameters tells. */
export function isPlayable(frame: Uint8Array): boolean | undefined {
  const parameters = splitUnits(frame).find((unit) => typeOf(unit) === NalType.sps);
  const [, profile, , level] = parameters ?? [];
  return level === undefined ? undefined : profile === BASELINE && level <= HIGHEST_LEVEL;
}
