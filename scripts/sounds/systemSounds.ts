/** Samples a second. */
export const RATE = 44_100;

/** A tone above the one that is named: how many times as high, how loud, and for bells, how long it rings. */
type Overtone = readonly [ratio: number, level: number, ringing?: number];

type Note = {
  /** Seconds. */
  start: number;
  /** Hertz. */
  pitch: number;
  /** A bell rings out within these seconds; anything else is held for them. */
  length: number;
};

type Sound = { voice: 'bell' | 'pipe'; overtones: readonly Overtone[]; notes: readonly Note[] };

/** High enough for the small speaker of a phone, and told apart by their melody as well as by their voice. */
export const systemSounds = {
  /** Three soft bells, one above the other. */
  chime: {
    voice: 'bell',
    overtones: [
      [1, 1, 1],
      [2, 0.35, 0.6],
      [3.01, 0.12, 0.35],
    ],
    notes: [
      { start: 0, pitch: 784, length: 0.7 },
      { start: 0.17, pitch: 1047, length: 0.7 },
      { start: 0.34, pitch: 1319, length: 0.9 },
    ],
  },
  /** The two notes of the bird, on a wooden pipe. */
  cuckoo: {
    voice: 'pipe',
    overtones: [
      [1, 1],
      [2, 0.12],
      [3, 0.06],
    ],
    notes: [
      { start: 0, pitch: 740, length: 0.2 },
      { start: 0.3, pitch: 587, length: 0.36 },
    ],
  },
  /** A single glass, struck once. */
  pling: {
    voice: 'bell',
    overtones: [
      [1, 1, 1],
      [2.76, 0.5, 0.5],
      [5.4, 0.25, 0.25],
    ],
    notes: [{ start: 0, pitch: 1760, length: 0.8 }],
  },
  /** A plain signal, held twice on one pitch. */
  tone: {
    voice: 'pipe',
    overtones: [
      [1, 1],
      [3, 0.3],
      [5, 0.12],
    ],
    notes: [
      { start: 0, pitch: 880, length: 0.22 },
      { start: 0.3, pitch: 880, length: 0.22 },
    ],
  },
} as const satisfies Record<string, Sound>;

/** Seconds in which a note begins and a held one ends. A sudden edge would click. */
const EDGE = { bell: 0.003, pipe: 0.025 };

/** How loud a note is after some seconds, from 0 to 1. */
function envelope(voice: Sound['voice'], time: number, length: number, ringing = 1): number {
  const edge = Math.min(1, time / EDGE[voice], Math.max(0, (length - time) / EDGE.pipe));
  return voice === 'pipe' ? edge : edge * Math.exp((-5 * time) / length / ringing);
}

export function playSound({ voice, overtones, notes }: Sound): Float32Array {
  const end = Math.max(...notes.map(({ start, length }) => start + length));
  return Float32Array.from({ length: Math.ceil(end * RATE) }, (_, index) => {
    let sample = 0;
    for (const { start, pitch, length } of notes) {
      const time = index / RATE - start;
      if (time < 0 || time > length) continue;
      for (const [ratio, level, ringing] of overtones) {
        sample +=
          level * envelope(voice, time, length, ringing) * Math.sin(2 * Math.PI * pitch * ratio * time);
      }
    }
    return sample;
  });
}
