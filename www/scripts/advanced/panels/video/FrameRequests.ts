import { PATIENCE, readJpeg, request, StreamFailure } from '@brinmoor/renderer/parts';

type Wish = {
  /** A recorder may always have to search for long, but a camera that was quick until now is quick. */
  readonly isLive: boolean;
  /** Milliseconds between two frames of the camera. */
  readonly interval: number;
  /** Is asked once more with each turn. */
  readonly getAddress: () => string;
};

/** Asks for the frames of one panel, one by one. One that is lost on its way is soon asked for again. */
export class FrameRequests {
  /** Milliseconds for which the next live frame is awaited. */
  #patience = PATIENCE.silence;

  /** One frame; none where there is none. */
  async fetch({ isLive, interval, getAddress }: Wish, signal: AbortSignal): Promise<Blob | undefined> {
    const timeout = Math.max(isLive ? this.#patience : PATIENCE.silence, PATIENCE.frames * interval);
    let start = 0;
    const begin = () => {
      start = performance.now();
      return getAddress();
    };
    const purpose = isLive ? 'live' : undefined;
    try {
      const jpeg = await request(getAddress(), { timeout, purpose, signal, getAddress: begin }, readJpeg);
      this.#learn(performance.now() - start);
      return jpeg;
    } catch (error) {
      const isSilent = error instanceof StreamFailure && error.state === 'timeout';
      if (isSilent) this.#patience = PATIENCE.silence; // the camera may have to wake up
      throw error;
    }
  }

  /** @param time in milliseconds, that the last answer took */
  #learn(time: number): void {
    this.#patience = Math.min(PATIENCE.silence, Math.max(PATIENCE.liveLate, PATIENCE.frames * time));
  }
}
