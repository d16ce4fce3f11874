import { type Microphone, soundBetween } from './sound';

/** Milliseconds of sound in a piece: short enough to talk to each other. */
const PIECE = 100;

export type ListenOptions = {
  readonly device: Microphone;
  /** Samples a second. */
  readonly sampleRate?: number;
  /** How fast the microphone's clock runs; 1 is right. */
  readonly clock?: () => number;
  /** Where a recording begins to play; left out for live sound. */
  readonly from?: number;
  /** Milliseconds of sound that come with the first piece, and by which it stays ahead from then on. */
  readonly lead?: number;
};

/** Raw samples as `soundBetween` gives them, and the time of the first. */
export type Piece = { readonly samples: Buffer; readonly time: number };

/** Gives what a microphone hears, piece by piece, until the returned function is called. */
export function listen(
  { device, sampleRate = 8000, clock = () => 1, from = Date.now(), lead = 0 }: ListenOptions,
  onPiece: (piece: Piece) => void,
): () => void {
  const start = Date.now();
  let time = from;
  const timer = setInterval(() => {
    // Timers are late now and then; the next piece is longer then, so that the sound never falls behind.
    const end = from + lead + Date.now() - start;
    const rate = Math.round(sampleRate * clock());
    onPiece({ samples: soundBetween(device, time, end, rate), time });
    time = end;
  }, PIECE);
  return () => clearInterval(timer);
}
