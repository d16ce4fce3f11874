import type { Size } from '../frameNumbers';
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
  /** Each frame carries its number, from this one on, as the squares of `frameNumbers.ts`. */
  firstNumber?: number;
  /** Analogue: only every second line is sent, and players show each twice as high. */
  hasHalfLines?: true;
  /** How much the encoder leaves out, as its constant rate factor; 22 unless told otherwise. */
  rateFactor?: number;
};

/** What a newcomer sees: sharp in a quarter of a desktop's screen, also where that has more pixels than points. */
const SHOWN = { width: 1280, height: 720, frameRate: CLIP_FRAME_RATE };

/** What else cameras send. Coarse, since nobody looks at these clips for their beauty. */
const LARGE = { ...SHOWN, width: 1920, height: 1080, profile: 'high', rateFactor: 30 } as const;
const MEDIUM = { ...LARGE, width: 640, height: 360, profile: 'main' } as const;
const SMALL = { ...MEDIUM, width: 320, height: 180 };

const ANALOGUE = { width: 704, height: 288, hasHalfLines: true } as const;

/** What the test room sends. */
const NUMBERED = { width: 640, height: 360, frameRate: CLIP_FRAME_RATE, firstNumber: 0 };

/** What one camera sends in four sizes. Finer than it need be, so that a large stream costs far more than a small one. */
const STREAM = { ...SHOWN, scene: 'entrance', profile: 'main', firstNumber: 0 } as const;

/** What cameras without H.264 have in their exports. */
const EXPORTED = { width: 640, height: 360, frameRate: CLIP_FRAME_RATE, profile: 'high' } as const;

/** What a camera sends where all have to be told apart: no two of these have a number in common, nor one with those above. */
const own = (place: number, size: Size & Pick<Clip, 'hasHalfLines'>): Clip => ({
  ...size,
  scene: 'garage',
  frameRate: CLIP_FRAME_RATE,
  profile: 'main',
  firstNumber: place * CLIP_FRAMES,
  rateFactor: 28,
});

const MAIN = { width: 480, height: 270 };

/** Of a further stream. */
const FURTHER = { width: 320, height: 180 };

const table = {
  entrance: { ...SHOWN, scene: 'entrance', profile: 'baseline' },
  dock: { ...SHOWN, scene: 'dock', profile: 'high' },
  gate: { ...SHOWN, scene: 'gate', profile: 'main' },
  aisle: { ...SHOWN, scene: 'aisle', profile: 'high' },
  entranceMedium: { ...MEDIUM, scene: 'entrance' },
  entranceSmall: { ...SMALL, scene: 'entrance' },
  dockLarge: { ...LARGE, scene: 'dock' },
  dockMedium: { ...MEDIUM, scene: 'dock' },
  dockSmall: { ...SMALL, scene: 'dock' },
  gateMedium: { ...MEDIUM, scene: 'gate' },
  gateSmall: { ...SMALL, scene: 'gate' },
  corridorAnalogue: { ...MEDIUM, ...ANALOGUE, scene: 'corridor' },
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
  stream1080: { ...STREAM, width: 1920, height: 1080 },
  stream720: STREAM,
  stream360: { ...STREAM, width: 640, height: 360 },
  stream180: { ...STREAM, width: 320, height: 180 },
  own1: own(1, MAIN),
  own2: own(2, MAIN),
  own3: own(3, MAIN),
  own4: own(4, MAIN),
  own5: own(5, MAIN),
  own6: own(6, MAIN),
  own7: own(7, MAIN),
  own8: own(8, MAIN),
  own9: own(9, MAIN),
  own10: own(10, MAIN),
  own11: own(11, MAIN),
  own12: own(12, MAIN),
  own13: own(13, MAIN),
  own14: own(14, MAIN),
  own15: own(15, MAIN),
  own16: own(16, MAIN),
  own17: own(17, MAIN),
  own18: own(18, MAIN),
  own19: own(19, MAIN),
  own20: own(20, MAIN),
  own21: own(21, MAIN),
  own22: own(22, MAIN),
  own23: own(23, MAIN),
  own24: own(24, MAIN),
  own25: own(25, FURTHER),
  own26: own(26, FURTHER),
  own27: own(27, FURTHER),
  own28: own(28, FURTHER),
  own29: own(29, FURTHER),
  own30: own(30, FURTHER),
  own31: own(31, FURTHER),
  own32: own(32, FURTHER),
  own33: own(33, ANALOGUE),
} satisfies Record<string, Clip>;

export type ClipName = keyof typeof table;

/** They differ as cameras do, so that players meet more than one kind. */
export const clips: Readonly<Record<ClipName, Clip>> = table;

const ownOf = ({ width }: Size) =>
  (Object.keys(table) as ClipName[]).filter((name) => clips[name].firstNumber && clips[name].width === width);

/** Those that tell cameras apart, and those for their further streams and for analogue cameras. */
export const ownClips = { main: ownOf(MAIN), further: ownOf(FURTHER), analogue: ownOf(ANALOGUE) };

/** Those of a camera with several streams, whose sizes matter more than whose they are. */
export const streamClips: readonly ClipName[] = ['stream1080', 'stream720', 'stream360', 'stream180'];

/** What a camera sends after it has been given another size and profile. */
export const clipOfOtherSize = (name: ClipName): ClipName =>
  name === 'numberedSmall' ? 'numberedBaseline' : 'numberedSmall';
