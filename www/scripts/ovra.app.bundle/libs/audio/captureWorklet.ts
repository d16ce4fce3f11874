/** What TypeScript doesn't know of the thread on which sound is worked on. */
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: typeof AudioWorkletProcessor): void;

/** Samples in a message: a hundredth of a second, so that hardly any is on its way when the user lets go. */
const MESSAGE_SIZE = 512;

/** Hands the sound of one microphone to the page, until the page sends it a message. */
class CaptureProcessor extends AudioWorkletProcessor {
  #isOver = false;
  #message = new Float32Array(MESSAGE_SIZE);
  #length = 0;

  constructor() {
    super();
    this.port.onmessage = () => {
      this.#isOver = true;
    };
  }

  process([input]: Float32Array[][]): boolean {
    const samples = input?.[0];
    if (samples) {
      this.#message.set(samples, this.#length);
      this.#length += samples.length;
    }
    if (this.#length === MESSAGE_SIZE) {
      this.port.postMessage(this.#message, [this.#message.buffer]);
      this.#message = new Float32Array(MESSAGE_SIZE);
      this.#length = 0;
    }
    return !this.#isOver; // otherwise it would run as long as the context, or not at all in WebKit
  }
}

registerProcessor('capture', CaptureProcessor);
