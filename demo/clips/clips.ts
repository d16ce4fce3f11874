import type { SceneName } from '../pictures/scenes';

/**
 * The H.264 clips in this folder, which `npm run clips` makes. Each frame carries its place in the clip, from 0, as the
 * squares of `frameNumbers.ts`. No import of Node.js here: browser tests read it too.
 */

export const CLIP_FRAME_RATE = 15;
export const CLIP_FRAMES = 150;

/** In milliseconds. */
export const CLIP_DURATION = (CLIP_FRAMES * 1000) / CLIP_FRAME_RATE;

/** Every so many frames there is a key frame, with the parameter sets before it. */
export const KEY_FRAME_DISTANCE = 30;

export type Clip = { width: number; height: number; profile: 'baseline' | 'main' | 'high' };

/** By the scenes that they show. They differ as cameras do, so that players meet more than one kind. */
export const clips = {
  entrance: { width: 640, height: 360, profile: 'baseline' },
  dock: { width: 640, height: 360, profile: 'high' },
  gate: { width: 640, height: 360, profile: 'main' },
  aisle: { width: 480, height: 270, profile: 'main' },
} as const satisfies Partial<Record<SceneName, Clip>>;

export type ClipName = keyof typeof clips;

/** What a camera sends after it has been given another size. */
export const clipOfOtherSize = (name: ClipName): ClipName => (name === 'aisle' ? 'entrance' : 'aisle');
