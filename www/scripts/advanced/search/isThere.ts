/*
 * Decides by the class of the input where its existence is looked up.
 */
import type { RecordedInput } from '../../api-v2/server/inputs';
import { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import { isListed } from '../items/isListed';
import { getSystem } from '../state/queries';

/** Whether an input still exists on its system. */
export function isThere(input: RecordedInput): boolean {
  if (input instanceof Camera) return isListed(input);
  // Any other kind counts as there; a system that isn't found gives undefined, hence false.
  return !(input instanceof AudioDevice) || getSystem(input.server.id)?.audio.includes(input) === true;
}
