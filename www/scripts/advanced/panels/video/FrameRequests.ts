import { PATIENCE, readJpeg, request, StreamFailure, takeTurn } from '@brinmoor/renderer/parts';
import { takeSharedTurn } from './takeSharedTurn';

type Wish = {
  /** A recorder may always have to search for long, but a camera that was quick until now is quick. */
  readonly isLive: boolean;
  /** Milliseconds between two frames of the camera. */
  readonly interval: number;
  /** Is asked when the turn has come. */
  readonly getAddress: () => string;
};

/** Asks for the frames of one panel, one by one, so that those of the others don't have to wait for a silent camera. */
export class FrameRequests {
  readonly #service: string;
  /** Whether the last request went unanswered. */
  #isSilent = false;
  /** Milliseconds for which the next live frame is awaited. */
  #patience = PATIENCE.silence;

  /** @param service the address of the web service */
  constructor(service: string) {
    this.#service = service;
  }

  /** One frame; none where there is none. */
  async fetch({ isLive, interval, getAddress }: Wish, signal: AbortSignal): Promise<Blob | undefined> {
    const endSharedTurn = this.#isSilent ? await takeSharedTurn(signal) : undefined;
    try {
      const endTurn = await takeTurn(this.#service, signal);
      const start = performance.now();
      const patience = isLive ? this.#patience : PATIENCE.silence;
      const timeout = Math.max(patience, PATIENCE.frames * interval);
      const jpeg = await request(getAddress(), { timeout, signal }, readJpeg).finally(endTurn);
      this.#learn(performance.now() - start);
      return jpeg;
    } catch (error) {
      if (!signal.aborted) this.#isSilent = error instanceof StreamFailure && error.state === 'timeout';
      if (this.#isSilent) this.#patience = PATIENCE.silence; // the camera may have to wake up
      throw error;
    } finally {
      endSharedTurn?.();
    }
  }

  /** @param time in milliseconds, that the last answer took */
  #learn(time: number): void {
    this.#isSilent = false;
    this.#patience = Math.min(PATIENCE.silence, Math.max(PATIENCE.liveLate, PATIENCE.frames * time));
  }
}
