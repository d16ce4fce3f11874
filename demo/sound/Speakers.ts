import type { TalkBack } from '../steering';

/** Somebody who talks for hours must not fill the memory. */
const KEPT_PIECES = 100;

/** Where talk-back ends. Nobody hears it, but a test can ask what has come. */
export class Speakers {
  #pieces: { device: number; type: string; sound: Buffer; time: number }[] = [];

  play(device: number, type: string, sound: Buffer): void {
    this.#pieces = [...this.#pieces, { device, type, sound, time: Date.now() }].slice(-KEPT_PIECES);
  }

  played(): TalkBack[] {
    return this.#pieces.map(({ sound, ...piece }) => ({ ...piece, bytes: [...sound] }));
  }
}
