import type { TalkBack } from '../steering';

/** Somebody who talks for hours must not fill the memory. */
const KEPT_PIECES = 100;

/** Where talk-back ends. Nobody hears it, but a test can ask what has come. */
export class Speakers {
  #pieces: { device: number; type: string; sound: Buffer }[] = [];

  play(device: number, type: string, sound: Buffer): void {
    this.#pieces = [...this.#pieces, { device, type, sound }].slice(-KEPT_PIECES);
  }

  played(): TalkBack[] {
    return this.#pieces.map(({ device, type, sound }) => ({ device, type, bytes: [...sound] }));
  }
}
