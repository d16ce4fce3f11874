import type { ServerResponse } from 'node:http';
import { Transform, type TransformCallback } from 'node:stream';
import type { SoundFault } from '../steering';

/** Everybody who listens to a web service, live or to recordings, and what happens to the sound on its way there. */
export class Listeners {
  /** How fast the clocks of the microphones run: at 1.001, they give 1001 samples where 1000 are due. */
  clock = 1;
  /** The number of bytes that travel together; all that are there unless it is given. */
  pieceLength: number | undefined;
  readonly #open = new Map<ServerResponse, Transform>();
  #heldBack: (() => void)[] | undefined;

  get count(): number {
    return this.#open.size;
  }

  /** Whoever writes into the result is heard by one more listener, until that one has gone. */
  add(response: ServerResponse): Transform {
    const way = this.#createWay();
    this.#open.set(response, way);
    response.once('close', () => {
      this.#open.delete(response);
      way.destroy();
    });
    way.pipe(response);
    return way;
  }

  pause(): void {
    this.#heldBack ??= [];
  }

  resume(): void {
    const heldBack = this.#heldBack ?? [];
    this.#heldBack = undefined;
    for (const proceed of heldBack) proceed();
  }

  disturb(fault: SoundFault): void {
    for (const [response, way] of this.#open) {
      way.unpipe(response);
      if (fault === 'end') response.end();
      else response.destroy();
    }
  }

  #createWay(): Transform {
    let rest: Buffer = Buffer.alloc(0);
    const send = (way: Transform, sound: Buffer) => {
      const length = this.pieceLength ?? sound.length;
      let sent = 0;
      for (; length > 0 && sent + length <= sound.length; sent += length)
        way.push(sound.subarray(sent, sent + length));
      rest = sound.subarray(sent);
    };
    const whenFlowing = (proceed: () => void) => {
      if (this.#heldBack) this.#heldBack.push(proceed);
      else proceed();
    };
    return new Transform({
      transform(sound: Buffer, _encoding, done: TransformCallback) {
        whenFlowing(() => {
          send(this, Buffer.concat([rest, sound]));
          done();
        });
      },
      flush(done: TransformCallback) {
        done(null, rest);
      },
    });
  }
}
