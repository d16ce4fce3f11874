import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import { keyOf } from '../items/keyOf';

export type Input = Camera | AudioDevice;

/** What has recorded an input: a digital-PTZ view has recorded nothing itself. */
export const sourceOf = (input: Input): Input => (input instanceof Camera ? input.sourceCamera : input);

/** Whether two inputs have the same recordings. */
export const isSame = (one: Input, other: Input): boolean => keyOf(sourceOf(one)) === keyOf(sourceOf(other));
