import type * as KZWEB2 from '../../../api-v2';

let count = 0;

/** One streamed reply with the sound of a device. It is used once, and tells its owner by an id which one it is. */
export class AudioConnectionHandler {
  readonly #id = `sound ${++count}`;
  readonly #device: KZWEB2.AudioDevice;
  readonly #recording: KZWEB2.Recording | undefined;
  readonly #onData: (data: Uint8Array, received: number, id: string) => void;
  readonly #onComplete: (id: string, outcome: KZWEB2.SoundOutcome) => void;
  #received = 0;
  #stop: (() => void) | undefined;

  /**
   * @param recording without one, the live sound
   * @param onData gets whole samples, and how many bytes have come so far
   * @param onComplete called once, after all samples
   */
  constructor(
    device: KZWEB2.AudioDevice,
    recording: KZWEB2.Recording | undefined,
    onData: (data: Uint8Array, received: number, id: string) => void,
    onComplete: (id: string, outcome: KZWEB2.SoundOutcome) => void,
  ) {
    this.#device = device;
    this.#recording = recording;
    this.#onData = onData;
    this.#onComplete = onComplete;
  }

  /** Throws when one can't listen to the device. */
  start(): void {
    const onSamples = (data: Uint8Array) => {
      this.#received += data.length;
      this.#onData(data, this.#received, this.#id);
    };
    const onEnd = (outcome: KZWEB2.SoundOutcome) => this.#onComplete(this.#id, outcome);
    this.#stop ??= this.#device.streamSound({ onSamples, onEnd }, this.#recording);
  }

  stop(): void {
    this.#stop?.();
  }

  getId(): string {
    return this.#id;
  }
}
