import { audioOutputStreamFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import type { AudioDevice } from '../site/records';
import type { TalkBack } from '../steering';
import type { Piece } from './listen';
import { sampleAt } from './sound';

/** Somebody who talks for hours must not fill the memory. */
const KEPT_PIECES = 300;

/** Milliseconds without a word after which somebody has finished. */
const SILENCE = 1000;

type PlayedPiece = { device: number; type: string; sound: Buffer; time: number };

/** Where talk-back ends. Nobody stands there, but an intercom repeats it, and a test can ask what has come. */
export class Speakers {
  #pieces: PlayedPiece[] = [];

  play(device: number, type: string, sound: Buffer): void {
    this.#pieces = [...this.#pieces, { device, type, sound, time: Date.now() }].slice(-KEPT_PIECES);
  }

  played(): TalkBack[] {
    return this.#pieces.map(({ sound, ...piece }) => ({ ...piece, bytes: [...sound] }));
  }

  /** Adds to what a microphone hears what was last said to the speaker beside it, so that one can hear oneself talk. */
  repeat({ id, frequency }: AudioDevice, { samples, time }: Piece): Buffer {
    const said = this.#lastSaid(id);
    const end = said.at(-1)?.time;
    if (end === undefined) return samples;
    const echo = Buffer.concat(said.map(({ sound }) => sound));
    const first = sampleAt(time, frequency) - sampleAt(end + SILENCE, frequency);
    for (let sample = Math.max(0, -first); sample < samples.length / 2; sample++) {
      const place = 2 * (first + sample);
      if (place >= echo.length) break;
      const both = samples.readInt16LE(2 * sample) + echo.readInt16LE(place);
      samples.writeInt16LE(Math.max(-32_768, Math.min(32_767, both)), 2 * sample);
    }
    return samples;
  }

  #lastSaid(id: number): PlayedPiece[] {
    const pieces = this.#pieces.filter(
      ({ device, type }) => device === id && type === audioOutputStreamFormatTypes.raw,
    );
    const start = pieces.findLastIndex(({ time }, index) => time - (pieces[index - 1]?.time ?? 0) > SILENCE);
    return pieces.slice(start);
  }
}
