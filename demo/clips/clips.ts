import type { SceneName } from '../pictures/scenes';

/** The H.264 clips in this folder, which `npm run clips` makes. No import of Node.js here: browser tests read it too. */

export const CLIP_FRAME_RATE = 15;
export const CLIP_FRAMES = 150;

/** In milliseconds, at the usual frame rate. */
export const CLIP_DURATION = (CLIP_FRAMES * 1000) / CLIP_FRAME_RATE;

/** The clips show what went on in this hour, a summer's noon, whatever the time is when they are played. */
export const CLIP_HOUR = { start: new Date(2025, 5, 4, 12).getTime(), duration: 3_600_000 };

/** Every so many frames there is a key frame, with the parameter sets before it. */
export const KEY_FRAME_DISTANCE = 30;

export type Clip = {
  scene: SceneName;
  width: number;
  height: number;
  frameRate: number;
  profile: 'baseline' | 'main' | 'high';
  /** Without one, the frames come in the order in which they are shown, and each key frame is an IDR. */
  coding?: 'bFrames' | 'intraRefresh';
  /** Each frame carries its place in the clip, from 0, as the squares of `frameNumbers.ts`. */
  isNumbered?: boolean;
};

/** What a newcomer sees: sharp in a quarter of a desktop's screen, also where that has more pixels than points. */
const SHOWN = { width: 1280, height: 720, frameRate: CLIP_FRAME_RATE };

/** What the test room sends. */
const NUMBERED = { width: 640, height: 360, frameRate: CLIP_FRAME_RATE, isNumbered: true };

/** What cameras without H.264 have in their exports. */
const EXPORTED = { width: 640, height: 360, frameRate: CLIP_FRAME_RATE, profile: 'high' } as const;

const table = {
  entrance: { ...SHOWN, scene: 'entrance', profile: 'baseline' },
  dock: { ...SHOWN, scene: 'dock', profile: 'high' },
  gate: { ...SHOWN, scene: 'gate', profile: 'main' },
  aisle: { ...SHOWN, scene: 'aisle', profile: 'high' },
  carpark: { ...EXPORTED, scene: 'carpark' },
  lobby: { ...EXPORTED, scene: 'lobby' },
  corridor: { ...EXPORTED, scene: 'corridor' },
  yard: { ...EXPORTED, scene: 'yard' },
  canteen: { ...EXPORTED, scene: 'canteen', width: 480, height: 480 },
  packing: { ...EXPORTED, scene: 'packing' },
  workshop: { ...EXPORTED, scene: 'workshop' },
  serverroom: { ...EXPORTED, scene: 'serverroom' },
  garage: { ...EXPORTED, scene: 'garage' },
  perimeter: { ...EXPORTED, scene: 'perimeter' },
  stairwell: { ...EXPORTED, scene: 'stairwell' },
  roof: { ...EXPORTED, scene: 'roof' },
  numberedBaseline: { ...NUMBERED, scene: 'entrance', profile: 'baseline' },
  numberedHigh: { ...NUMBERED, scene: 'dock', profile: 'high' },
  numberedSmall: { ...NUMBERED, scene: 'aisle', profile: 'main', width: 480, height: 270 },
  bFrames: { ...NUMBERED, scene: 'dock', profile: 'high', coding: 'bFrames' },
  intraRefresh: { ...NUMBERED, scene: 'dock', profile: 'main', coding: 'intraRefresh' },
  fps5: { ...NUMBERED, scene: 'dock', profile: 'main', frameRate: 5 },
  fps20: { ...NUMBERED, scene: 'dock', profile: 'main', frameRate: 20 },
} satisfies Record<string, Clip>;

export type ClipName = keyof typeof table;

/** They differ as cameras do, so that players meet more than one kind. */
export const clips: Readonly<Record<ClipName, Clip>> = table;

/** What a camera sends after it has been given another size and profile. */
export const clipOfOtherSize = (name: ClipName): ClipName =>
  name === 'numberedSmall' ? 'numberedBaseline' : 'numberedSmall';
