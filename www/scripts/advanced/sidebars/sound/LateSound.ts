import { loadPersistently } from '../../kit/loadLate';
import type { Sound, SoundOptions } from './Sound';

/** Plays a stream of sound, from its construction until `stop`. What plays it comes with the first one. */
export class LateSound {
  #sound: Sound | undefined;
  #isStopped = false;

  constructor(options: SoundOptions) {
    const isWanted = () => !this.#isStopped;
    void loadPersistently(() => import('./Sound'), isWanted).then((loaded) => {
      if (loaded && isWanted()) this.#sound = new loaded.Sound(options);
    });
  }

  stop(): void {
    this.#isStopped = true;
    this.#sound?.stop();
  }

  hurry(): void {
    this.#sound?.hurry();
  }
}
