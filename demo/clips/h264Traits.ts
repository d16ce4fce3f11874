import { CLIP_FRAME_RATE, type ClipName, clips } from './clips';

/** No import of Node.js here: browser tests read it too. */

/**
 * How the live H.264 of a camera can differ from the usual. The first four have a clip of their own, so only one of them
 * counts; the others go with any. Every clip begins anew, with an IDR and the number 0, after `CLIP_FRAMES` frames.
 *
 * - `bFrames`: the frames come in the order of decoding, each with the time at which its picture was taken.
 * - `intraRefresh`: only the first frame is an IDR. The further key frames are recovery points.
 * - `fps5`, `fps20`: so many frames a second, which the camera also reports.
 * - `idleAt1`, `idleAt5`: so many frames a second while nothing moves, which is every other ten seconds, at first.
 * - `noVui`: the SPS has no VUI, and so doesn't say whether frames are reordered.
 * - `wholeSeconds`: the clock in the heads knows no milliseconds.
 */
export const h264Traits = [
  'bFrames',
  'intraRefresh',
  'fps5',
  'fps20',
  'idleAt1',
  'idleAt5',
  'noVui',
  'wholeSeconds',
] as const;

export type H264Trait = (typeof h264Traits)[number];

/** The clip that takes the place of a camera's own. */
export const clipOfTraits = (traits: readonly H264Trait[]): ClipName | undefined =>
  traits.find((trait): trait is H264Trait & ClipName => trait in clips);

export function frameRateOfTraits(traits: readonly H264Trait[] = []): number {
  const clip = clipOfTraits(traits);
  return clip ? clips[clip].frameRate : CLIP_FRAME_RATE;
}

/** How many frames a second the camera sends while nothing moves. */
export function idleFrameRateOfTraits(traits: readonly H264Trait[]): number {
  if (traits.includes('idleAt1')) return 1;
  return traits.includes('idleAt5') ? 5 : frameRateOfTraits(traits);
}

/** Milliseconds for which nothing moves, and then for which something does. */
const IDLE_TIME = 10_000;

/** Milliseconds to the next frame of a camera that has been sending for so long. */
export function frameIntervalAfter(time: number, traits: readonly H264Trait[]): number {
  const isIdle = time % (2 * IDLE_TIME) < IDLE_TIME;
  return 1000 / (isIdle ? idleFrameRateOfTraits(traits) : frameRateOfTraits(traits));
}
